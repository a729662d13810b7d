import { inherited } from '../defineEvent';

/** The keys that were held, as parameters of events whose base class keeps them. */
export const inheritedKeys = [
  ['ctrlKey', 'Boolean', false, inherited],
  ['altKey', 'Boolean', false, inherited],
  ['shiftKey', 'Boolean', false, inherited],
] as const;
