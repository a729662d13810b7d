/*
 * Checks both AMF formats through `writeObject` and `readObject`. Tables of values and hex bytes
 * are run in both directions, further tests send a value out and back where identity, classes or
 * odd member names matter, and the last ones feed in malformed bytes that have to end in an error.
 * `written` gives rewound bytes ready for reading, `fromHex` makes them from text.
 */
import { expect, test } from 'vitest';
import { as3 } from '../../../kernel/class';
import { VectorInt } from '../../vector/vectors';
import { XML } from '../../xml/XML';
import { ByteArray } from '../ByteArray';
import { Dictionary } from '../Dictionary';
import { registerClassAlias } from './aliases';

/**
 * Has a field, a `readonly` field, a private field, an accessor pair and a lone getter. The test
 * of class instances expects just `name` and `level` to be sent.
 */
class Hero {
  static {
    as3(this, 'test::Hero');
  }
  name = 'Ann';
  readonly kind = 'hero';
  private _level = 1;
  get level(): int {
    return this._level;
  }
  set level(value: int) {
    this._level = value;
  }
  get isStrong(): boolean {
    return this._level > 5;
  }
}
/**
 * Dynamic, so `gold`, added later, has to be sent along with the declared `size`.
 */
class Bag {
  static {
    as3(this, 'test::Bag', { dynamic: true });
  }
  size = 2;
}

/**
 * Also checks that writing leaves the position at the end, then rewinds for the reader.
 */
const written = (value: unknown, encoding = 3): ByteArray => {
  const bytes = new ByteArray();
  // Has no influence: the format is in network order.
  bytes.endian = 'littleEndian';
  bytes.objectEncoding = encoding;
  bytes.writeObject(value);
  expect(bytes.position).toBe(bytes.length);
  bytes.position = 0;
  return bytes;
};
const hex = (bytes: ByteArray): string =>
  Array.from(bytes.__data(), byte => byte.toString(16).padStart(2, '0')).join(' ');
const fromHex = (text: string, encoding = 3): ByteArray => {
  const bytes = new ByteArray().__wrap(Uint8Array.from(text.split(' '), byte => parseInt(byte, 16)));
  bytes.objectEncoding = encoding;
  return bytes;
};
const array = (...values: number[]): ByteArray => new ByteArray().__wrap(Uint8Array.from(values));
/**
 * Index 2 is a gap. The dense part is therefore 1 and 2 (head 05 = 2 · 2 + 1), and the 4 travels
 * before them as a member named "3".
 */
const sparse = [1, 2];
sparse[3] = 4;
/**
 * Three places and no element: what is left to send in AMF0 is the length 3 and an empty member
 * list.
 */
const gaps: unknown[] = [];
gaps.length = 3;
const shared = { a: 1 };

/** Bytes as the published formats prescribe them. */
const amf3: [title: string, value: unknown, hex: string][] = [
  ['undefined', undefined, '00'],
  ['null', null, '01'],
  ['booleans', [false, true], '09 05 01 02 03'],
  ['a small integer', 5, '04 05'],
  ['an integer of two bytes', 200, '04 81 48'],
  ['an integer of three bytes', 0x4000, '04 81 80 00'],
  ['an integer of four bytes', 0xffffffe, '04 bf ff ff fe'],
  ['a negative integer', -1, '05 bf f0 00 00 00 00 00 00'],
  ['a large integer', 268435455, '05 41 af ff ff fe 00 00 00'],
  ['a string twice, an empty one', ['ab', 'ab', ''], '09 07 01 06 05 61 62 06 00 06 01'],
  ['a plain object', shared, '0a 0b 01 03 61 04 01 01'],
  ['an object twice', [shared, shared], '09 05 01 0a 0b 01 03 61 04 01 01 0a 02'],
  ['two objects of a kind', [{ a: 1 }, { a: 2 }], '09 05 01 0a 0b 01 03 61 04 01 01 0a 01 00 04 02 01'],
  ['an array with a gap', sparse, '09 05 03 33 04 04 01 04 01 04 02'],
  ['a date', new Date(1000), '08 01 40 8f 40 00 00 00 00 00'],
];
// Each row is written and read. 200 becomes 81 48: 200 >> 7 is 1, plus the top bit, then the low
// seven bits, 0x48. In the second of two objects of a kind, 01 stands for class 0 and 00 for
// string 0, the name "a".
for (const [title, value, bytes] of amf3)
  test(`AMF3: ${title}`, () => {
    expect(hex(written(value))).toBe(bytes);
    expect(fromHex(bytes).readObject()).toEqual(value);
  });

test('AMF3: an empty byte array takes no number', () => {
  // The outer array is object 0, the filled byte array 1 and `shared` 2, so its repetition is 04 =
  // 2 · 2. Had the empty byte array been counted, it would be 06.
  const bytes = written([array(), array(7), shared, shared]);
  expect(hex(bytes)).toBe('09 09 01 0c 01 0c 03 07 0a 0b 01 03 61 04 01 01 0a 04');
  const copy = bytes.readObject();
  expect([copy[0].length, copy[1].readByte(), copy[3]]).toEqual([0, 7, copy[2]]);
});

const amf0: [title: string, value: unknown, hex: string][] = [
  ['a number', 1.5, '00 3f f8 00 00 00 00 00 00'],
  ['a boolean', true, '01 01'],
  ['a string', 'é', '02 00 02 c3 a9'],
  ['an object', { a: null, b: undefined }, '03 00 01 61 05 00 01 62 06 00 00 09'],
  ['an array', [true], '08 00 00 00 01 00 01 30 01 01 00 00 09'],
  ['an array that ends with gaps', gaps, '08 00 00 00 03 00 00 09'],
  ['a date, which has no form of its own', new Date(1000), '11 08 01 40 8f 40 00 00 00 00 00'],
];
// In the row of the array, the element travels as a member named "0" (00 01 30), and 00 00 09
// closes the list: an empty name and the end marker.
for (const [title, value, bytes] of amf0)
  test(`AMF0: ${title}`, () => {
    expect(hex(written(value, 0))).toBe(bytes);
    expect(fromHex(bytes, 0).readObject()).toEqual(value);
  });

// Tested for reading alone, since the writer sends arrays in the other form, marker 08.
test('AMF0: a strict array is read', () => {
  expect(fromHex('0a 00 00 00 02 05 01 01', 0).readObject()).toEqual([null, true]);
});

for (const encoding of [0, 3])
  test(`AMF${encoding}: a dictionary and bytes keep their content, and themselves`, () => {
    const dictionary = new Dictionary();
    const key = { id: 1 };
    dictionary.__set(key, array(1, 2, 3));
    // A dictionary within itself works in AMF0 too, because it is handed to the AMF3 writer, which
    // has references.
    dictionary.__set('self', dictionary);
    const copy: Dictionary = written(dictionary, encoding).readObject();
    expect(copy.__get('self')).toBe(copy);
    const [copiedKey] = copy.__iterator(false);
    expect(copiedKey).toEqual(key);
    expect([...copy.__get(copiedKey).__data()]).toEqual([1, 2, 3]);
  });

for (const encoding of [0, 3])
  test(`AMF${encoding}: XML comes back`, () => {
    const xml = new XML('<a x="1 &amp; 2">ö<b/>&lt;</a>');
    const [first, second] = written([xml, xml], encoding).readObject();
    expect(first).toBeInstanceOf(XML);
    expect(first.toXMLString()).toBe(xml.toXMLString());
    // In AMF0 each XML value gets an AMF3 writer of its own with empty tables, so the second is
    // sent in full and becomes another object.
    expect(second === first).toBe(encoding === 3);
    // Lone texts without a tag. The second holds a literal `&amp;`, which would come back as `&`
    // if it were unescaped once too often.
    for (const text of ['1 < 2 & 3', '&amp;', ''])
      expect(String(written(XML.__make('text', null, text), encoding).readObject())).toBe(text);
  });

test('AMF3: cycles and named members of arrays come back', () => {
  const value: any = { list: [...sparse] };
  value.list.title = 'list';
  // Spreading has turned the gap into `undefined`, so the list had four elements. The outer object
  // lands at index 4, an invalid date at 5 and the list itself at 6.
  value.list.push(value, new Date(NaN), value.list);
  const copy = written(value).readObject();
  expect(copy).toEqual(value);
  expect([copy.list[4], copy.list[6]]).toEqual([copy, copy.list]);
});

test('AMF3: class instances send what is declared to be read and written', () => {
  const hero = new Hero();
  hero.level = 7;
  const bag = Object.assign(new Bag(), { gold: 3 });
  // Without an alias the class is not named in the bytes, and plain objects come back.
  expect(written([hero, new Hero(), bag]).readObject()).toEqual([
    { name: 'Ann', level: 7 },
    { name: 'Ann', level: 1 },
    { size: 2, gold: 3 },
  ]);
  // From here on the alias is sent, and the reader can create a `Hero`.
  registerClassAlias('hero', Hero);
  const copy: Hero = written(hero).readObject();
  expect(copy).toBeInstanceOf(Hero);
  expect([copy.level, copy.isStrong]).toEqual([7, true]);
  // Saved when `isStrong` could still be written.
  const old = fromHex('0a 13 09 68 65 72 6f 11 69 73 53 74 72 6f 6e 67 03').readObject();
  expect([old.isStrong, old.level]).toEqual([false, 1]);
  // The vector comes back as a plain array; the reader refuses the vector markers.
  expect(written(VectorInt.create(1, 2)).readObject()).toEqual([1, 2]);
});

test('a member name from outside is only data', () => {
  for (const encoding of [0, 3]) {
    // `JSON.parse` makes `__proto__` a member of the object's own. The member with the empty name
    // is lost on the way, as an empty name ends the list.
    const value = JSON.parse('{"__proto__": {"polluted": 1}, "": 1, "constructor": 2}');
    const copy = written(value, encoding).readObject();
    expect(Object.getPrototypeOf(copy)).toBe(Object.prototype);
    expect([copy.polluted, Object.keys(copy)]).toEqual([undefined, ['__proto__', 'constructor']]);
  }
  // An array whose member "length" is 2^28 − 2.
  expect(fromHex('09 01 0d 6c 65 6e 67 74 68 04 bf ff ff fe 01').readObject()).toHaveLength(0);
});

// `shared` appears side by side and is simply written twice. The cycle would never end, so it must
// throw. 70000 bytes exceed the 65535 that a short string can announce, and 1 is neither of the
// two encodings.
test('AMF0: a value may be there twice, but not in itself', () => {
  expect(written([shared, shared], 0).readObject()).toEqual([shared, shared]);
  const value: any = { list: [] };
  value.list.push(value);
  expect(() => written(value, 0)).toThrow('contains itself');
  expect(() => written('x'.repeat(70000), 0)).toThrow('AMF short string exceeded');
  expect(() => written(1, 1)).toThrow('Object Encoding');
});

/**
 * ff ff ff ff is the largest head, 0x1fffffff, and announces 268435455 bytes or elements. 06 04
 * and 0a 04 ask for entry 2 of an empty table, and so does 0a 09 in the table of classes.
 */
const damaged: [title: string, encoding: number, hex: string, error: string][] = [
  ['nothing', 3, '04', 'End of file'],
  ['an unknown marker', 3, '07', 'AMF3 Unknown marker 7'],
  ['a vector', 3, '0d 01', 'Not implemented AMF3 marker 13'],
  ['a string reference to nothing', 3, '06 04', 'End of file'],
  ['an object reference to nothing', 3, '0a 04', 'End of file'],
  ['a class reference to nothing', 3, '0a 09', 'End of file'],
  ['a string longer than the data', 3, '06 ff ff ff ff 61', 'End of file'],
  ['bytes longer than the data', 3, '0c ff ff ff ff 61', 'End of file'],
  ['an array longer than the data', 3, '09 ff ff ff ff 01 01', 'End of file'],
  ['an array longer than the data', 0, '0a ff ff ff ff 05', 'End of file'],
  ['no end marker', 0, '03 00 00 05', 'AMF0 End marker is not found'],
  ['an unknown marker', 0, '07', 'AMF0 Unknown marker 7'],
];
for (const [title, encoding, bytes, error] of damaged)
  test(`AMF${encoding} with ${title} ends in an error`, () => {
    expect(() => fromHex(bytes, encoding).readObject()).toThrow(error);
  });

// 4294967295 places are announced and one element follows. The length stays 1, while the small
// surplus in the row of gaps is believed.
test('AMF0: an announced length is only a hint', () => {
  expect(fromHex('08 ff ff ff ff 00 01 30 05 00 00 09', 0).readObject()).toEqual([null]);
});
