/**
 * The hero's training, which players buy on his board: what that tells of each level, and its price. What a level then does is told by the
 * hero's own numbers: for strength `heroAttacks` in `weapons.ts`, for defense the rows 1001 to 1003 of `skins.ts`, for mana the list below.
 */
export const boosts = {
  attack: {
    name: 'Strength',
    desc: "Increase hero's attack power.",
    addValue: [50, 100, 200],
    costUpgrade: [2000, 7500, 15000],
  },
  defense: {
    name: 'Defense',
    desc: "Increase hero's health points.",
    addValue: [1000, 2000, 3000],
    costUpgrade: [3000, 10000, 20000],
  },
  mana: {
    name: 'Mana',
    desc: "Increase hero's mana.",
    addValue: [50, 100, 150],
    costUpgrade: [5000, 20000, 50000],
  },
};

/** The most mana that a player can have, and what comes back every half second, by the level of that training. */
export const manaByLevel = [
  [200, 1.5],
  [250, 2],
  [300, 2.5],
  [400, 3],
] as const;
