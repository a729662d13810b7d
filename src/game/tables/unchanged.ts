/** The values of a class, a look or a weapon that its row in the tables leaves out. */
export const unchanged = {
  health: 0,
  power: 0,
  speed: 0,
  melee: 0,
  slash: 0,
  pierce: 0,
  fire: 0,
  ice: 0,
  thunder: 0,
  costMana: 0,
  costPrice: 0,
};
