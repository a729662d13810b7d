import { host } from '../startup';
import { watchPastes } from './clipboard';
import { device } from './device';
import { openStore } from './IDBStorage';

/** Readies the host services: what the start of the project needs of them, and what they need of the page. */
export function startHostServices(): void {
  host.openStore = openStore;
  host.systemFont = device.font;
  watchPastes();
}
