import './classes';
import './libraries';
import { publish } from '../app/asc';
import { startHostServices } from '../app/host/start';
import { scheduler } from '../kernel/scheduler';
import { startWhenReady } from '../app/startup';
import { addShortcuts } from './shortcuts';

publish();
startHostServices();
scheduler.__start();
if (import.meta.env.DEV) addShortcuts();
// Only the built page has to fetch them. Where they are missing, the start tells what is wrong.
const { embeddedFiles } = window as { embeddedFiles?: Promise<void> };
const start = (): void => startWhenReady();
if (embeddedFiles) embeddedFiles.then(start, start);
else start();
