import { SubByteArray } from '../../core/utils/SubByteArray';
import { as3 } from '../../kernel/class';
import type { SWFData } from '../SWFData';
import { Action } from './Action';

/** An action without a class. It keeps its body as it is, so that a movie written again still holds it. */
export class ActionUnknown extends Action {
  static {
    as3(this, 'flash.__native.format.swf.data.actions::ActionUnknown');
  }

  private _body: SubByteArray | null = null;

  parse(data: SWFData): void {
    const { position } = data;
    this._body = new SubByteArray(data, position, Math.min(position + this._length, data.tagEnd));
    data.skipBytes(this._length);
  }

  publish(data: SWFData): void {
    if (!this._body || this.code < 0x80) {
      this.write(data);
      return;
    }
    data.writeUI8(this.code);
    data.writeUI16(this._body.length);
    data.writeBytes(this._body);
  }

  clone(): ActionUnknown {
    const copy = new ActionUnknown(this.code, this._length, this.pos);
    copy._body = this._body;
    return copy;
  }

  toString(indent: uint = 0): string {
    return `[????] Code: ${this.code.toString(16)}, Length: ${this._length}`;
  }
}
