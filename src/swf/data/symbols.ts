import { as3 } from '../../kernel/class';
import { encodedU32, text, ui16, ui8 } from '../codecs';
import { record } from '../layout';

/** Binds a character to a class. */
export class SWFSymbol extends record([ui16('tagId'), text('name')]) {
  static {
    as3(this, 'flash.__native.format.swf.data::SWFSymbol');
  }

  static create(tagId: uint, name: string): SWFSymbol {
    return Object.assign(new SWFSymbol(), { tagId, name });
  }

  toString(): string {
    return `TagID: ${this.tagId}, Name: ${this.name}`;
  }
}

/** The name under which other movies can import a character. */
export class SWFAsset extends record([ui16('characterId'), text('name')]) {
  static {
    as3(this, 'flash.__native.format.swf.data::SWFAsset');
  }

  static create(characterId: uint, name: string): SWFAsset {
    return Object.assign(new SWFAsset(), { characterId, name });
  }

  toString(): string {
    return `CharacterID: ${this.characterId}, Name: ${this.name}`;
  }
}

/** A scene begins at a frame, counted from 0. */
export class SWFScene extends record([encodedU32('offset'), text('name')]) {
  static {
    as3(this, 'flash.__native.format.swf.data::SWFScene');
  }

  constructor(offset: uint = 0, name: string | null = null) {
    super();
    this.offset = offset;
    this.name = name;
  }

  toString(): string {
    return `Frame: ${this.offset}, Name: ${this.name}`;
  }
}

export class SWFFrameLabel extends record([encodedU32('frameNumber'), text('name')]) {
  static {
    as3(this, 'flash.__native.format.swf.data::SWFFrameLabel');
  }

  constructor(frameNumber: uint = 0, name: string | null = null) {
    super();
    this.frameNumber = frameNumber;
    this.name = name;
  }

  toString(): string {
    return `Frame: ${this.frameNumber}, Name: ${this.name}`;
  }
}

/** A parameter that a function of the old scripting machine keeps in a register. */
export class SWFRegisterParam extends record([ui8('register'), text('name')]) {
  static {
    as3(this, 'flash.__native.format.swf.data::SWFRegisterParam');
  }

  toString(): string {
    return `$${this.register}:${this.name}`;
  }
}
