/*
 * Starts the application: the first two imports register classes and libraries, then the services
 * and the scheduler start, and `startWhenReady` comes last, after the `first` load if there is a
 * page loader.
 */
import './classes';
import './libraries';
import { publish } from '../app/asc';
import { startHostServices } from '../app/host/start';
import { pageLoader } from '../kernel/pageLoader';
import { scheduler } from '../kernel/scheduler';
import { startWhenReady } from '../app/startup';
import { addShortcuts } from './shortcuts';

publish();
startHostServices();
scheduler.__start();
if (import.meta.env.DEV) addShortcuts();
if (pageLoader) void pageLoader.load('first').then(() => startWhenReady());
else startWhenReady();
