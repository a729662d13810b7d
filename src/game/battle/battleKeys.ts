import type { KeyName } from '../framework/keys';

/** The keys of a battle. Whoever handles one asks here, and so does whoever tells of it. */
export const battleKeys = {
  soldiers: ['KEY_Q', 'KEY_W', 'KEY_E', 'KEY_R'],
  spells: ['KEY_1', 'KEY_2', 'KEY_3', 'KEY_4', 'KEY_5', 'KEY_6', 'KEY_7'],
  /** Shows the spells in place of the soldiers, and back. */
  change: ['KEY_A'],
  /** In practice, where it doesn't pause. */
  cast: ['KEY_SPACE'],
  putBack: ['KEY_ESC'],
  /** To the left and to the right. */
  look: ['KEY_LEFT', 'KEY_RIGHT'],
  pause: ['KEY_SPACE'],
  goOn: ['KEY_SPACE', 'KEY_ENTER'],
} as const satisfies Record<string, readonly KeyName[]>;

/** What stands on it: "Q", "Space". */
export const captionOf = (key: KeyName): string => key[4]! + key.slice(5).toLowerCase();

const actions = {
  soldiers: 'soldiers',
  spells: 'spells',
  change: 'spells, and back',
  putBack: 'put a spell back',
  look: 'look around',
  pause: 'pause, go on',
} satisfies Partial<Record<keyof typeof battleKeys, string>>;

/** "Q W E R: soldiers" and so on, a line for each. */
export const keysTold = Object.entries(actions)
  .map(([action, text]) => `${battleKeys[action as keyof typeof actions].map(captionOf).join(' ')}: ${text}`)
  .join('\n');
