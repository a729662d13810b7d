/** What the player can raise in a hero, in the order of the numbers from 1 on; values and prices by level. */
export const boosts = {
  attack: {
    name: 'Strength',
    desc: "Increase hero's attack power.",
    addValue: [50, 100, 200],
    costUpgrade: [2000, 7500, 15000],
  },
  defense: {
    name: 'Defense',
    desc: "Increase hero's health point.",
    addValue: [1000, 2000, 3000],
    costUpgrade: [3000, 10000, 20000],
  },
  mana: {
    name: 'Mana',
    desc: "Increase hero's mana regeneration.",
    addValue: [50, 100, 150],
    costUpgrade: [5000, 20000, 50000],
  },
};
