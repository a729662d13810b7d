/*
 * Reads, writes, copies and prints one typed value. A byte gives the type, and the type picks a
 * row of the kinds table, which names the field, its codec and its bytecode text. Storing and
 * copying throw for a type without a row, while both printing methods fall back to a word for it.
 */
import { StringUtils } from '../../core/utils/text/StringUtils';
import { as3 } from '../../kernel/class';
import { defineConstants } from '../../kernel/constants';
import { Error } from '../../kernel/errors';
import { codec, float, text, ui16, ui32, ui8, type Codec } from '../codecs';
import { record, type Part } from '../layout';

/**
 * Indexed by the numbers of the types, so the order must match the constants and the kinds table.
 */
const typeNames = [
  'string',
  'float',
  'null',
  'undefined',
  'register',
  'boolean',
  'double',
  'integer',
  'constant8',
  'constant16',
];

const types = defineConstants(
  'flash.__native.format.swf.data.consts::ActionValueType',
  {
    STRING: 0,
    FLOAT: 1,
    NULL: 2,
    UNDEFINED: 3,
    REGISTER: 4,
    BOOLEAN: 5,
    DOUBLE: 6,
    INTEGER: 7,
    CONSTANT_8: 8,
    CONSTANT_16: 9,
  },
  { type: 'uint' },
);
const nameOf = (type?: uint): string =>
  type === undefined ? '[class ActionValueType]' : (typeNames[type] ?? 'unknown');

/** The types of the values that actions push. */
export const ActionValueType: typeof types & { toString(type?: uint): string } = Object.defineProperty(
  types,
  'toString',
  { value: nameOf },
);

/**
 * Shared by all reads and writes of doubles; each fills all eight bytes before it takes a result,
 * so nothing carries over.
 */
const halves = new DataView(new ArrayBuffer(8));

/** The half with the highest bits comes first, though the bytes of each half have the lowest first. */
const double = codec<number>('Number', NaN, {
  read(data) {
    // DataView puts the highest byte first by default, so halves 0x3ff00000 and 0 give 1.
    halves.setUint32(0, data.readUI32());
    halves.setUint32(4, data.readUI32());
    return halves.getFloat64(0);
  },
  write(data, value) {
    halves.setFloat64(0, value);
    data.writeUI32(halves.getUint32(0));
    data.writeUI32(halves.getUint32(4));
  },
});
const boolean = codec<boolean>('Boolean', false, {
  read: data => data.readUI8() !== 0,
  write: (data, value) => data.writeUI8(value ? 1 : 0),
});

type Field = 'string' | 'number' | 'register' | 'boolean' | 'integer' | 'constant';

const quoted = (value: string): string => `"${StringUtils.simpleEscape(value)}"`;
/**
 * Keeps whole floats and doubles apart from integers: 1 prints as 1.0 here, but as 1 for the
 * integer type.
 */
const numberText = (value: number): string => `${value}${String(value).includes('.') ? '' : '.0'}`;

interface Kind {
  /** Where the value stands, and how it is stored; null and undefined have none. */
  readonly field?: Field;
  readonly codec?: Codec<any>;
  readonly bytecode: (value: any, constants: readonly string[]) => string;
}
const constant = (codec: Codec<number>): Kind => ({
  field: 'constant',
  codec,
  // Without the constants that an earlier script has left, only the number is known.
  bytecode: (index: uint, constants) => (index < constants.length ? quoted(constants[index]!) : `constant ${index}`),
});

/** By type. */
const kinds: readonly Kind[] = [
  { field: 'string', codec: text, bytecode: (value: string | null) => quoted(value ?? '') },
  { field: 'number', codec: float, bytecode: numberText },
  { bytecode: () => 'null' },
  { bytecode: () => 'undefined' },
  { field: 'register', codec: ui8, bytecode: value => `$${value}` },
  { field: 'boolean', codec: boolean, bytecode: String },
  { field: 'number', codec: double, bytecode: numberText },
  { field: 'integer', codec: ui32, bytecode: String },
  constant(ui8),
  constant(ui16),
];

function kindOf(type: uint): Kind {
  const kind = kinds[type];
  if (!kind) throw new Error(`Unknown ActionValueType: ${type}`);
  return kind;
}

/**
 * Every value has all six fields, whatever its type. These codecs only declare them; the bytes of
 * a value go through the codec of its kind, so a float fills number from four bytes and a double
 * from eight.
 */
const members = [
  text('string'),
  double('number'),
  ui8('register'),
  boolean('boolean'),
  ui32('integer'),
  ui16('constant'),
];

const payload: Part<{
  string: string | null;
  number: number;
  register: number;
  boolean: boolean;
  integer: number;
  constant: number;
}> = {
  read(value, data, variant, version) {
    // Needs the type already read, which holds because the type stands ahead of this part in the
    // record.
    const { field, codec } = kindOf(value.type);
    if (field) value[field] = codec!.read(data, variant, version);
  },
  write(value, data, variant, version) {
    const { field, codec } = kindOf(value.type);
    if (field) codec!.write(data, value[field], variant, version);
  },
  members: members.flatMap(part => part.members),
};

/** A value that an action pushes. Only the field of its type means anything. */
export class SWFActionValue extends record([ui8('type'), payload]) {
  static {
    as3(this, 'flash.__native.format.swf.data::SWFActionValue');
  }

  override clone(): this {
    // Called only for its error, so that copying a value of an unknown type fails at once.
    kindOf(this.type);
    return super.clone();
  }

  toString(): string {
    const field = kinds[this.type]?.field;
    const name = nameOf(this.type);
    if (!field) return name;
    return `${field === 'string' ? StringUtils.simpleEscape(this.string ?? '') : this[field]} (${name})`;
  }

  toBytecodeString(cpool: readonly string[]): string {
    const kind = kinds[this.type];
    // For null and undefined no field is named, so undefined is passed and ignored.
    return kind ? kind.bytecode(kind.field && this[kind.field], cpool) : 'UNKNOWN';
  }
}
