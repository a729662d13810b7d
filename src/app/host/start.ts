import { device } from '../../kernel/device';
import { host } from '../startup';
import { watchPastes } from '../../kernel/clipboard';
import { openStore } from './SaveStore';
import { utils } from './utils';

/** Readies the host services: what the start of the project needs of them, and what they need of the page. */
export function startHostServices(): void {
  host.openStore = openStore;
  watchPastes();
  if (!device.mobile) return;
  utils.wasGesture = false;
  window.addEventListener('mousedown', () => (utils.wasGesture = true), { once: true, capture: true });
}
