import { embeddedFiles } from './data';
import './classes';
import './libraries';
import { publish } from '../app/asc';
import { startHostServices } from '../app/host/start';
import { scheduler } from '../kernel/scheduler';
import { startWhenReady } from '../app/startup';

publish();
startHostServices();
scheduler.__start();
void embeddedFiles.then(() => startWhenReady());
