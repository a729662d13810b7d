/**
 * How an object that a movie places is born. It must have its definition, its children and its place in the tree before
 * the constructor of its class runs, and a clip that returns to the timeline has its constructor run again on the same
 * object:
 *
 * 1. The caller describes the birth and calls `construct`.
 * 2. The root display class begins its constructor with `startBirth` and returns the object that it answers. When an
 *    object is to be used again, the constructors of all subclasses thereby run on it.
 * 3. The instance base classes take the birth with `takeBirth`, bind its definition and call its `place`. Constructors of
 *    subclasses then find their children in place.
 */
import type { Class } from '../kernel/class';

export interface Birth {
  /** The symbol's definition. */
  definition: unknown;
  /** Puts the object into its parent. */
  place?: (object: any) => void;
  /** An object of the same class that comes back to the timeline. */
  reuse?: object;
  /** The object, from the moment its root constructor has begun. */
  object?: object;
}

/** Announced by `construct`, not yet met by a constructor. */
let announced: Birth | undefined;
/** Met by the root constructor, not yet taken by an instance base class. */
let started: Birth | undefined;

/** @internal The next object that is constructed is born this way. */
export function announce(birth: Birth): Birth {
  announced = birth;
  return birth;
}

/**
 * Constructs an object of `cls` for a movie. An exception goes to `onError` and the object stays where it was placed; the
 * result is undefined only when the constructor failed before the root display class began.
 */
export function construct<T extends object>(
  cls: Class<T>,
  birth: Birth,
  onError: (error: unknown) => void,
): T | undefined {
  announce(birth);
  try {
    return new (cls as new () => T)();
  } catch (error) {
    onError(error);
    return birth.object as T | undefined;
  } finally {
    announced = undefined;
  }
}

/** @internal The definition of the object whose constructor is beginning, for classes that need it before they call their base. */
export const announcedDefinition = (): unknown => announced?.definition;

/** @internal For the root display class: the object on which construction goes on. */
export function startBirth<T extends object>(object: T): T {
  if (!announced) return object;
  started = announced;
  announced = undefined;
  started.object = started.reuse ?? object;
  return started.object as T;
}

/**
 * @internal For the instance base classes: the birth of the object under construction, or undefined for plain `new`. Classes
 * that are no display objects (pictures, sounds) have no root constructor that began it, and take it as it was announced.
 */
export function takeBirth(object: object): Birth | undefined {
  if (announced) startBirth(object);
  const birth = started;
  if (birth?.object !== object) return undefined;
  started = undefined;
  return birth;
}

/** @internal For `Sprite` of `flash.display`, which the class of a document may extend: places what no definition builds. */
export function placeDocument(object: object): void {
  if (started?.object === object && !started.definition) takeBirth(object)!.place?.(object);
}
