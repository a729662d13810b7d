/**
 * The classes that show characters. They are looked up by name when one is needed: movies are read and written without them, and
 * a character whose engine isn't there is left out of the picture.
 */
import type { DisplayObject } from '../../display/DisplayObject';
import { classNameOf, definitionOf, type Class } from '../../kernel/class';

const home = 'flash.__native.format.swf.instance::';

/** A class of the instance package by its short name; null until its engine is loaded. */
export const instanceClass = (name: string): Class<DisplayObject> | null =>
  definitionOf<Class<DisplayObject>>(home + name) ?? null;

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
