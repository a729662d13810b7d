/** The methods of `IDataInput` and `IDataOutput` for classes that are made from tables, in alphabetical order. */
const bytes = ['void', 'flash.utils::ByteArray', 'uint?', 'uint?'] as const;

/**
 * Each entry gives the result type first, then the parameter types in order: `readMultiByte`
 * returns a String and takes a uint and a String. A question mark ends the type of a parameter
 * that may be left out.
 */
export const inputMethods = {
  readBoolean: ['Boolean'],
  readByte: ['int'],
  readBytes: bytes,
  readDouble: ['Number'],
  readFloat: ['Number'],
  readInt: ['int'],
  readMultiByte: ['String', 'uint', 'String'],
  readObject: ['Object'],
  readShort: ['int'],
  readUnsignedByte: ['uint'],
  readUnsignedInt: ['uint'],
  readUnsignedShort: ['uint'],
  readUTF: ['String'],
  readUTFBytes: ['String', 'uint'],
} as const;

/**
 * `bytes` is shared with the input table, as `readBytes` and `writeBytes` have the same signature.
 */
export const outputMethods = {
  writeBoolean: ['void', 'Boolean'],
  writeByte: ['void', 'int'],
  writeBytes: bytes,
  writeDouble: ['void', 'Number'],
  writeFloat: ['void', 'Number'],
  writeInt: ['void', 'int'],
  writeMultiByte: ['void', 'String', 'String'],
  writeObject: ['void', '*'],
  writeShort: ['void', 'int'],
  writeUnsignedInt: ['void', 'uint'],
  writeUTF: ['void', 'String'],
  writeUTFBytes: ['void', 'String'],
} as const;
