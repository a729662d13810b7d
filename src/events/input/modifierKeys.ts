import { flag, inherited } from '../defineEvent';

/** The keys that were held, as parameters of events whose base class keeps them. */
export const inheritedKeys = [
  ['ctrlKey', flag, false, inherited],
  ['altKey', flag, false, inherited],
  ['shiftKey', flag, false, inherited],
] as const;
