import type { Coat } from './forms';

export const states = ['up', 'down', 'disabled'] as const;
export type Look = Record<(typeof states)[number], Coat>;

const shadow = [0x0d0618, 0.4] as const;

/** The controls stand beside the game, on its border. */
export const windowLook: Look = {
  up: { face: [0x7a659e, 0x3d2b5c], rim: 0xa794ca, mark: 0xf8f2ff, shadow },
  down: { face: [0xffd57f, 0xdb8a30], rim: 0xffefc9, mark: 0x40234c, shadow },
  // Components dim this one to a quarter.
  disabled: { face: [0x6d6385, 0x51476a], rim: 0xd9d0ee, mark: 0xffffff, shadow },
};

/** The controls lie over the game, which shines through. */
export const transparentLook: Look = {
  up: {
    face: [
      [0x1b1030, 0.26],
      [0x1b1030, 0.44],
    ],
    rim: [0xffffff, 0.62],
    mark: [0xffffff, 0.9],
    shadow: [0x0d0618, 0.1],
  },
  down: {
    face: [
      [0xffffff, 0.62],
      [0xffe0a0, 0.5],
    ],
    rim: 0xffffff,
    mark: [0x2a1745, 0.92],
    shadow: [0x0d0618, 0.14],
  },
  disabled: {
    face: [
      [0x1b1030, 0.12],
      [0x1b1030, 0.18],
    ],
    rim: [0xffffff, 0.24],
    mark: [0xffffff, 0.3],
    shadow: [0x0d0618, 0],
  },
};
