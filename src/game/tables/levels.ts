/**
 * Spells and boosts are named by a key and a level: "ice", "iceLv2", "iceLv3". Gives the key's number, from 1 on, and the level, or
 * nothing where the name is none of these.
 */
export function parseName(table: object, name: string): { id: int; level: int } | undefined {
  const [, key = '', level = 1] = /^([a-z]+)(?:Lv([23]))?$/.exec(name) ?? [];
  const id = Object.keys(table).indexOf(key) + 1;
  return id ? { id, level: +level } : undefined;
}
