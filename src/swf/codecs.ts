/** How single values are stored. Called with names, a codec makes fields of a description: `ui16('characterId', 'depth')`. */
import { classNameOf } from '../kernel/class';
import { TypeError } from '../kernel/errors';
import { strict, type TypeName } from '../kernel/types';
import type { Part } from './layout';
import { group } from './parts';
import type { SWFData } from './SWFData';

/**
 * `variant` and `version` are handed down by the surrounding record. Of the codecs below,
 * `rgbOrRgba` and `of` look at the variant; the others ignore both.
 */
interface Coding<T> {
  readonly read: (data: SWFData, variant: uint, version: uint) => T;
  readonly write: (data: SWFData, value: T, variant: uint, version: uint) => void;
  /** Where two records cannot share a value. */
  readonly copy?: (value: T) => T;
}

/**
 * Usable in two ways: called with names it gives fields, and its `read` and `write` handle a
 * single value without a record, for instance as an element of a list.
 */
export interface Codec<T> extends Coding<T> {
  <N extends string>(...names: N[]): Part<Record<N, T>>;
}

/** `type` is ActionScript's name for the values, `initial` what a new record holds. */
export function codec<T>(type: TypeName, initial: unknown, { read, write, copy }: Coding<T>): Codec<T> {
  // Binds the coding to one member of a record. `initial` is the same value for every new record,
  // so records within records start as null and not as a shared object.
  const field = (name: string): Part => ({
    read: (record, data, variant, version) => void (record[name] = read(data, variant, version)),
    write: (record, data, variant, version) => write(data, record[name], variant, version),
    members: [{ name, type, initial, copy }],
  });
  // The names are read and written in the order given: `ui16('a', 'b')` takes two bytes for `a`,
  // then two for `b`.
  return Object.assign((...names: string[]) => group(...names.map(field)), { read, write, copy }) as Codec<T>;
}

/**
 * The initial values are ActionScript's own defaults: 0 for integers, NaN for Number, and null for
 * strings further down.
 */
const unsigned = (coding: Coding<number>): Codec<number> => codec('uint', 0, coding);
const fraction = (coding: Coding<number>): Codec<number> => codec('Number', NaN, coding);

export const ui8 = unsigned({ read: data => data.readUI8(), write: (data, value) => data.writeUI8(value) });
export const ui16 = unsigned({ read: data => data.readUI16(), write: (data, value) => data.writeUI16(value) });
export const ui32 = unsigned({ read: data => data.readUI32(), write: (data, value) => data.writeUI32(value) });
export const encodedU32 = unsigned({
  read: data => data.readEncodedU32(),
  write: (data, value) => data.writeEncodedU32(value),
});
export const si16 = codec<number>('int', 0, {
  read: data => data.readSI16(),
  write: (data, value) => data.writeSI16(value),
});
export const fixed = fraction({ read: data => data.readFIXED(), write: (data, value) => data.writeFIXED(value) });
export const fixed8 = fraction({ read: data => data.readFIXED8(), write: (data, value) => data.writeFIXED8(value) });
export const float = fraction({ read: data => data.readFLOAT(), write: (data, value) => data.writeFLOAT(value) });
export const float16 = fraction({ read: data => data.readFLOAT16(), write: (data, value) => data.writeFLOAT16(value) });

/**
 * Null until something is read or assigned, so users of such a field must expect it.
 */
export const text = codec<string | null>('String', null, {
  read: data => data.readString(),
  write: (data, value) => data.writeString(value),
});

/** Colours are 0xAARRGGBB in memory. */
export const rgb = unsigned({ read: data => data.readRGB(), write: (data, value) => data.writeRGB(value) });
export const rgba = unsigned({ read: data => data.readRGBA(), write: (data, value) => data.writeRGBA(value) });
/** The first two generations of shapes know no alpha. */
export const rgbOrRgba = unsigned({
  // The variant is the generation of the shape: 2 reads three bytes, 3 reads four. Reading and
  // writing must make the same choice, or all that follows would shift.
  read: (data, level) => (level <= 2 ? data.readRGB() : data.readRGBA()),
  write: (data, value, level) => (level <= 2 ? data.writeRGB(value) : data.writeRGBA(value)),
});

/**
 * What `of` needs of a class. The version is not passed on to inner records.
 */
interface RecordLike {
  parse(data: SWFData, variant: uint): void;
  publish(data: SWFData, variant: uint): void;
  clone(): unknown;
}

/** A record within a record, of the same variant: `of(SWFMatrix)('textMatrix')`. */
export const of = <T extends RecordLike>(cls: new () => T): Codec<T> =>
  codec<T>(classNameOf(cls) as TypeName, null, {
    // Makes a new record each time, so two outer records never share the one they have read.
    read(data, variant) {
      const record = new cls();
      record.parse(data, variant);
      return record;
    },
    write(data, value, variant) {
      // Checked before anything of the inner record is written, so a missing one raises an error
      // that names the class.
      const record = strict(value, cls);
      if (!record) throw new TypeError(`A ${cls.toString()} is missing.`);
      record.publish(data, variant);
    },
    // Without this a cloned outer record would share the inner one, and changing either would
    // change both.
    copy: value => value.clone() as T,
  });
