import { SubByteArray } from '../../core/utils/SubByteArray';
import { as3 } from '../../kernel/class';
import type { Part } from '../layout';
import { action } from './Action';

/** The body as it is; a window on what was read. */
const body: Part<{ _body: SubByteArray | null }> = {
  read(record, data) {
    const end = Math.min(data.position + record.length, data.tagEnd);
    record._body = new SubByteArray(data, data.position, end);
    data.position = end;
  },
  write: (record, data) => record._body && data.writeBytes(record._body),
  members: [{ name: '_body', type: 'flash.utils::ByteArray', initial: null }],
};

/** An action without a class. It keeps its body as it is, so that a movie written again still holds it. */
export class ActionUnknown extends action([body]) {
  static {
    as3(this, 'flash.__native.format.swf.data.actions::ActionUnknown');
  }

  toString(indent: uint = 0): string {
    return `[????] Code: ${this.code.toString(16)}, Length: ${this._length}`;
  }
}
