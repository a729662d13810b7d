import './classes';
import './libraries';
import { publish } from '../kernel/asc';
import { startHostServices } from '../kernel/host/start';
import { scheduler } from '../kernel/scheduler';
import { startWhenReady } from '../kernel/startup';

publish();
startHostServices();
scheduler.__start();
startWhenReady();
