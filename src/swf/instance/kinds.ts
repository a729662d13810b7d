/**
 * The classes that show characters. They are looked up by name when one is needed: movies are read and written without them, and
 * a character whose engine isn't there is left out of the picture.
 */
import type { DisplayObject } from '../../display/DisplayObject';
import { classNameOf, definitionOf, type Class } from '../../kernel/class';

const home = 'flash.__native.format.swf.instance::';

const classes = new Map<string, Class<DisplayObject>>();

/** A class of the instance package by its short name; null until its engine is loaded. */
export function instanceClass(name: string): Class<DisplayObject> | null {
  const known = classes.get(name);
  if (known) return known;
  const found = definitionOf<Class<DisplayObject>>(home + name) ?? null;
  if (found) classes.set(name, found);
  return found;
}

/** The runtime's own display classes, which know their character only when they are told. */
export const displayClasses = [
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
] as const;

export type DisplayClass = (typeof displayClasses)[number];

export const isInstanceClass = (cls: Class): boolean => {
  const name = classNameOf(cls) ?? '';
  return name.startsWith(home) && (displayClasses as readonly string[]).includes(name.slice(home.length));
};
