import { as3 } from '../../kernel/class';
import { NumberUtils } from './NumberUtils';

export class ObjCUtils {
  static {
    as3(this, 'flash.__native.format.swf.utils::ObjCUtils');
  }

  /** A number as C source has it: "2.0f". */
  static num2str(value: number, round: boolean = false): string {
    const text = String(round ? NumberUtils.roundPixels20(value) : value);
    return `${text.includes('.') ? text : `${text}.0`}f`;
  }
}
