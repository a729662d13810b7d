/** What the project was compiled with, as far as the stage is concerned. */
export interface ProjectSettings {
  width: uint;
  height: uint;
  frameRate: uint;
  /** RGB. */
  color: uint;
}

/** Reads the compiler's arguments. What is missing or makes no sense counts as not given. */
export function readProjectSettings(given: Readonly<Record<string, string>>): ProjectSettings {
  const [width, height] = readSize(given['default-size']);
  return {
    width,
    height,
    frameRate: Number(given['default-frame-rate']) >>> 0 || 24,
    color: readColor(given['default-background-color']),
  };
}

function readSize(text: unknown): readonly [width: uint, height: uint] {
  const sides = typeof text === 'string' ? text.split(' ').map(side => Number(side) >>> 0) : [];
  return sides.length === 2 && sides[0] && sides[1] ? [sides[0], sides[1]] : [500, 375];
}

function readColor(text: unknown): uint {
  const digits = typeof text === 'string' ? text.replace('#', '') : '';
  if (!digits) return 0xffffff;
  return Number(digits.includes('0x') ? digits : `0x${digits}`) >>> 0;
}
