/** The tags about the movie as a whole: settings, descriptions, marks for debuggers, and opaque data. */
import { ByteArray } from '../../core/utils/ByteArray';
import { XML } from '../../core/xml/XML';
import { codec, rgb, text, ui16, ui32, ui8 } from '../codecs';
import { byte, reserved, rest } from '../parts';
import type { SWFData } from '../SWFData';
import type { SWFTimelineContainer } from '../SWFTimelineContainer';
import { ColorUtils } from '../utils/ColorUtils';
import { IDefinitionTag } from './ITag';
import { tag, tagClass } from './Tag';

export class TagSetBackgroundColor extends tag([rgb('color')]) {
  static {
    tagClass(this, 'SetBackgroundColor', { code: 9 });
  }

  __process(timeline: SWFTimelineContainer): void {
    timeline.backgroundColor = this.color;
  }

  static create(color: uint = 0xffffff): TagSetBackgroundColor {
    const created = new TagSetBackgroundColor();
    created.color = color;
    return created;
  }

  __text(indent: uint, flags: uint): string {
    return `Color: ${ColorUtils.rgbToString(this.color)}`;
  }
}

export class TagFileAttributes extends tag([
  byte({ useDirectBlit: 0x40, useGPU: 0x20, hasMetadata: 0x10, actionscript3: 0x08, useNetwork: 0x01 }),
  reserved(0, 0, 0),
]) {
  static {
    tagClass(this, 'FileAttributes', { code: 69, version: 8, initial: { actionscript3: true } });
  }

  __text(indent: uint, flags: uint): string {
    return (
      `AS3: ${this.actionscript3}, HasMetadata: ${this.hasMetadata}, UseDirectBlit: ${this.useDirectBlit}, ` +
      `UseGPU: ${this.useGPU}, UseNetwork: ${this.useNetwork}`
    );
  }
}

export class TagMetadata extends tag([text('xmlString')]) {
  static {
    tagClass(this, 'Metadata', { code: 77 });
  }

  __text(indent: uint, flags: uint): string {
    try {
      return ` ${new XML(this.xmlString).toXMLString()}`;
    } catch {
      return ` ${this.xmlString}`;
    }
  }
}

/** The weight of the second of two words. */
const UINT_MAX_CARRY = 0x100000000;
const readLong = (data: SWFData): number => data.readUI32() + data.readUI32() * UINT_MAX_CARRY;
const writeLong = (data: SWFData, value: number): void => {
  data.writeUI32(value % UINT_MAX_CARRY);
  data.writeUI32(Math.floor(value / UINT_MAX_CARRY));
};

/** The tool that made the movie. */
export class TagProductInfo extends tag([
  ui32('productId', 'edition'),
  ui8('majorVersion', 'minorVersion'),
  codec<number>('Number', NaN, { read: readLong, write: writeLong })('build'),
  codec<Date>('Date', null, {
    read: data => new Date(readLong(data)),
    write: (data, date) => writeLong(data, date.getTime()),
    copy: date => new Date(date.getTime()),
  })('compileDate'),
]) {
  static {
    tagClass(this, 'ProductInfo', { code: 41, version: 3 });
  }

  static readonly UINT_MAX_CARRY: number = UINT_MAX_CARRY;

  __text(indent: uint, flags: uint): string {
    return (
      `ProductID: ${this.productId}, Edition: ${this.edition}, ` +
      `Version: ${this.majorVersion}.${this.minorVersion} r${this.build}, CompileDate: ${this.compileDate}`
    );
  }
}

export class TagScriptLimits extends tag([ui16('maxRecursionDepth', 'scriptTimeoutSeconds')]) {
  static {
    tagClass(this, 'ScriptLimits', { code: 65, version: 7 });
  }

  __text(indent: uint, flags: uint): string {
    return `MaxRecursionDepth: ${this.maxRecursionDepth}, ScriptTimeoutSeconds: ${this.scriptTimeoutSeconds}`;
  }
}

export class TagSetTabIndex extends tag([ui16('depth', 'tabIndex')]) {
  static {
    tagClass(this, 'SetTabIndex', { code: 66, version: 7 });
  }

  __text(indent: uint, flags: uint): string {
    return `Depth: ${this.depth}, TabIndex: ${this.tabIndex}`;
  }
}

export class TagDebugID extends tag([rest('_uuid')]) {
  static {
    tagClass(this, 'DebugID', { code: 63, version: 6 });
  }

  get uuid(): ByteArray {
    return this._uuid;
  }

  __text(indent: uint, flags: uint): string {
    const bytes = [...this._uuid.__data()].map(value => value.toString(16).padStart(2, '0')).join('');
    if (bytes.length !== 32) return `UUID: (invalid length: ${bytes.length / 2})`;
    return `UUID: ${bytes.replace(/^(.{8})(.{4})(.{4})(.{4})/, '$1-$2-$3-$4-')}`;
  }
}

// Passwords are kept to be written again, and neither compared nor printed.

export class TagProtect extends tag([rest('_password')]) {
  static {
    tagClass(this, 'Protect', { code: 24, version: 2 });
  }

  get password(): ByteArray {
    return this._password;
  }
}

export class TagEnableDebugger extends tag([rest('_password')]) {
  static {
    tagClass(this, 'EnableDebugger', { code: 58, version: 5 });
  }

  get password(): ByteArray {
    return this._password;
  }
}

export class TagEnableDebugger2 extends tag([ui16('_reserved'), rest('_password')], TagEnableDebugger) {
  static {
    tagClass(this, 'EnableDebugger2', { code: 64, version: 6, level: 2 });
  }

  get reserved(): uint {
    return this._reserved;
  }

  __text(indent: uint, flags: uint): string {
    return `Password: null, Reserved: 0x${this._reserved.toString(16)}`;
  }
}

export class TagEnableTelemetry extends tag([reserved(0, 0), rest('_password')]) {
  static {
    tagClass(this, 'EnableTelemetry', { code: 93, version: 19 });
  }

  get password(): ByteArray {
    return this._password;
  }
}

/** A file within the movie. */
export class TagDefineBinaryData extends tag([ui16('characterId'), reserved(0, 0, 0, 0), rest('binaryData')]) {
  static {
    tagClass(this, 'DefineBinaryData', { code: 87, version: 9, is: IDefinitionTag });
  }

  __text(indent: uint, flags: uint): string {
    return `ID: ${this.characterId}, Length: ${this.binaryData.length}`;
  }
}
