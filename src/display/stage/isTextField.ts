import { definitionOf, type Class } from '../../kernel/class';
import type { InteractiveObject } from '../InteractiveObject';

interface TextField extends InteractiveObject {
  /** "input" where the player can write. */
  _type: string;
  /** 1 for the text beam, 2 over a link. */
  _cursorType: int;
}

let cls: Class<TextField> | undefined;

/** Text fields are built on the display tree. While their class isn't loaded, nothing is one. */
export function isTextField(object: object | null): object is TextField {
  cls ??= definitionOf<Class<TextField>>('flash.text::TextField');
  return cls !== undefined && object instanceof cls;
}
