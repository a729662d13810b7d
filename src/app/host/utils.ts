import { getAbsoluteURL, getDomain, getHostName, getRelativeURL } from '../../kernel/addresses';
import { Base64, Base64ASM } from './Base64';
import { EReg } from './EReg';
import { MapSimple } from './MapSimple';

export const utils = {
  MapSimple,
  EReg,
  Base64,
  Base64ASM,
  getAbsoluteURL,
  getRelativeURL,
  getHostName,
  getDomain,
  /** The platform's own map keeps the order of its keys. */
  NATIVE_MAP_AVAILABLE: true,
  /** False on a phone until the player first presses anything. */
  wasGesture: true,
};
