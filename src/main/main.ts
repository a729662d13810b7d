import './classes';
import './libraries';
import { publish } from '../kernel/asc';
import { scheduler } from '../kernel/scheduler';
import { startWhenReady } from '../kernel/startup';

publish();
scheduler.__start();
startWhenReady();
