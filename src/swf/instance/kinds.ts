/**
 * Which class shows which kind of character. The classes are looked up by name when one is needed: movies are read and written
 * without them, and a kind whose engine isn't there is left out of the picture.
 */
import type { DisplayObject } from '../../display/DisplayObject';
import { classNameOf, definitionOf, type Class } from '../../kernel/class';

const home = 'flash.__native.format.swf.instance::';

const kinds = {
  Bitmap: [6, 20, 21, 35, 36, 90],
  Shape: [2, 22, 32, 83],
  StaticText: [11, 33],
  DynamicText: [37],
  SimpleButton: [34],
  MorphShape: [46, 84],
  Video: [60],
  MovieClip: [39],
};

/** Code of the tag that defines a character → name of the class. */
export const instanceKinds: ReadonlyMap<uint, string> = new Map(
  Object.entries(kinds).flatMap(([name, codes]) => codes.map(code => [code, name] as const)),
);

/** A class of the instance package by its short name; null until its engine is loaded. */
export const instanceClass = (name: string): Class<DisplayObject> | null =>
  (definitionOf(home + name) as Class<DisplayObject> | undefined) ?? null;

/** The runtime's own display classes, which know their character only when they are told. */
export const displayClasses: readonly string[] = [
  'Bitmap',
  'BitmapAsset',
  'DynamicText',
  'MorphShape',
  'MovieClip',
  'Shape',
  'SimpleButton',
  'Sprite',
  'SpriteAsset',
  'StaticText',
  'Video',
];

export const isInstanceClass = (cls: Class): boolean => {
  const name = classNameOf(cls) ?? '';
  return name.startsWith(home) && displayClasses.includes(name.slice(home.length));
};
