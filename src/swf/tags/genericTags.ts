import { as3, hidden } from '../../kernel/class';
import { Error } from '../../kernel/errors';
import { SWFTagFactory } from '../factories/SWFTagFactory';
import type { SWFData } from '../SWFData';
import { ITag } from './ITag';
import { DescribedTag, tag, tagClass } from './Tag';

/** Ends a timeline. */
export class TagEnd extends tag([]) {
  static {
    tagClass(this, 'End', { code: 0 });
  }
}

/** Stands for a code without a class. Its body is passed over, so it cannot be written. */
export class TagUnknown extends DescribedTag {
  static {
    as3(this, 'flash.__native.format.swf.tags::TagUnknown', { implements: [ITag] });
    hidden(this.prototype, '__kind', { name: '????', code: 0, version: 0, level: 1 });
    SWFTagFactory.__unknown = this;
  }

  _type: uint;

  constructor(type: uint = 0) {
    super();
    this._type = type;
  }

  get type(): uint {
    return this._type;
  }

  parse(data: SWFData, length: uint, version: uint, async: boolean = false): void {
    data.skipBytes(length);
  }

  publish(data: SWFData, version: uint): void {
    throw new Error('No raw tag data available.');
  }
}

/** Stands for a tag whose length did not match. */
export class TagBroken extends DescribedTag {
  static {
    as3(this, 'flash.__native.format.swf.tags::TagBroken', { implements: [ITag] });
    hidden(this.prototype, '__kind', { name: '????', code: 0, version: 0, level: 1 });
  }

  _source: ITag | null;

  constructor(source: ITag | null = null) {
    super();
    this._source = source;
  }

  get type(): uint {
    return this._source?.type ?? 0;
  }

  parse(data: SWFData, length: uint, version: uint, async: boolean = false): void {}

  publish(data: SWFData, version: uint): void {
    throw new Error('This tag is broken.');
  }
}

/** The marks of a tool that scrambles movies. What they hold is passed over. */
export class TagSWFEncryptActions extends TagUnknown {
  static {
    as3(this, 'flash.__native.format.swf.tags.etc::TagSWFEncryptActions', { constants: { TYPE: 253 } });
    hidden(this.prototype, '__kind', { name: 'SWFEncryptActions', code: 253, version: 0, level: 1 });
    SWFTagFactory.sTypeToClass[253] = this;
  }

  constructor(contentLength: uint = 0) {
    super();
  }

  get type(): uint {
    return TagSWFEncryptActions.TYPE;
  }
}

export class TagSWFEncryptSignature extends TagUnknown {
  static {
    as3(this, 'flash.__native.format.swf.tags.etc::TagSWFEncryptSignature', { constants: { TYPE: 255 } });
    hidden(this.prototype, '__kind', { name: 'SWFEncryptSignature', code: 255, version: 0, level: 1 });
    SWFTagFactory.sTypeToClass[255] = this;
  }

  constructor(contentLength: uint = 0) {
    super();
  }

  get type(): uint {
    return TagSWFEncryptSignature.TYPE;
  }
}
