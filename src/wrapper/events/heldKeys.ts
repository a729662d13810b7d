/** The keys that are down, once for each button of a control that holds them and once for the keyboard. */
const held: uint[] = [];

export function holdKey(keyCode: uint): void {
  held.push(keyCode);
}

/** Answers whether the key is up now: it isn't while somebody else holds it. */
export function letGoOfKey(keyCode: uint): boolean {
  held.splice(held.indexOf(keyCode), 1);
  return !held.includes(keyCode);
}
