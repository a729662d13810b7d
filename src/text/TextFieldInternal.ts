import { InteractiveObjectInternal } from '../display/InteractiveObjectInternal';
import { as3 } from '../kernel/class';
import type { TextField } from './TextField';

/** Draws a text field. */
export class TextFieldInternal extends InteractiveObjectInternal {
  static {
    as3(this, 'flash.__native.text::TextFieldInternal');
  }

  declare readonly __external: TextField;
}
