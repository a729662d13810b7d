import { device } from './device';

const platforms = [
  ['iOS', 'IOS'],
  ['Mac OS', 'MAC'],
  ['Android', 'AND'],
  ['Linux', 'LNX'],
  ['Windows', 'WIN'],
] as const;

const { os, mobile, browser, browserEngine } = device;
const platform: 'IOS' | 'MAC' | 'AND' | 'LNX' | 'WIN' | 'UNK' =
  platforms.find(([name]) => os.includes(name))?.[1] ?? 'UNK';

/** What the runtime itself asks all the time: which device and which browser this is. */
export const client = {
  platform,
  version: `${platform} 33,0,2,288`,
  mobile,
  browser,
  browserEngine,
  chakra: browserEngine === 'Chakra',
  iOS: platform === 'IOS',
  macOS: platform === 'MAC',
};

/** How many fingers the screen can tell apart; 0 without a touch screen. */
export function touchPoints(): int {
  const page = globalThis.navigator as Navigator & { msMaxTouchPoints?: int };
  return page?.maxTouchPoints ?? page?.msMaxTouchPoints ?? ('ontouchstart' in globalThis ? 1 : 0);
}
