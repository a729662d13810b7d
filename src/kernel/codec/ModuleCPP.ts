/**
 * The codec module: zlib, LZMA, PNG, JPEG, GIF, JPEG XR, TrueType and VP6, compiled from the libraries that everyone trusts
 * (`codec/` holds the source). It works on a memory of its own, so its operations take addresses: `withBlock` copies the
 * input there, `ASM` hands out and frees blocks, and whoever receives a result block frees it.
 *
 *     const packed = compress(bytes, 'zlib');                 // compress.ts: copies in and out, null when it fails
 *     const picture = decodeImage(bytes);                     // image.ts: { width, height, pixels } or null
 *     const head = withBlock(bytes, ASMMemOwner.OWNER_IMAGE, (file, length) => ModuleCPP.decodeHead(file, length));
 *
 * The page starts the module before anything else; a test that needs it begins with `await codecReady()` (start.ts).
 * Every call may grow the memory, which replaces `HEAPU8` and `HEAPU32`: fetch them at each use.
 */
import { CPPFont } from './CPPFont';
import { CPPVideoDecoderFFmpeg } from './CPPVideoDecoderFFmpeg';
import { Instance, type Form } from './Instance';
import { isJpegXr, JpegXrCell } from './JpegXrCell';

/** A byte offset in the module's memory; 0 is no block. */
export type Address = number;

export interface CompressionResult {
  /** 0 is success. */
  errorCode: int;
  resultBuffer: Address;
  resultBufferDataOffset: uint;
  resultBufferDataSize: uint;
}

export interface ImageDecodeResult {
  decodedResult: boolean;
  /** RGBA rows from the top, colours as the file stores them (not premultiplied). */
  decodedData: Address;
  decodedDataSize: uint;
  width: uint;
  height: uint;
}

export interface ImageHeadResult {
  decodedHeadResult: boolean;
  width: uint;
  height: uint;
}

export interface ImageEncodeResult {
  encodedResult: boolean;
  encodedData: Address;
  encodedDataSize: uint;
}

/** The formats as the module's C side numbers them. */
const enum Packing {
  Zlib,
  Deflate,
  Lzma,
}
const enum ImageFormat {
  Png,
  Jpeg,
  JpegXr,
}

class CodecModule {
  /** The memory the module starts with, in bytes. */
  TOTAL_MEMORY = 4259840;
  /** The WebAssembly binary; unset where the fallback form runs. */
  wasmBinary?: Uint8Array<ArrayBuffer>;
  HEAPU8 = new Uint8Array();
  HEAPU32 = new Uint32Array();

  /** The module can be used. */
  initialized = false;

  readonly CPPBuffer = {
    /** Takes a block; 0 when memory is exhausted. Callers go through `ASM.getBuffer`, which throws instead. */
    getBuffer: (size: number, owner: number): Address => this.__instance.exports.getBuffer(size, owner) >>> 0,
    freeBuffer: (address: Address): void => this.__instance.exports.freeBuffer(address),
  };

  /** @internal */
  __instance!: Instance;
  private __jpegXr!: JpegXrCell;
  private __postRun: (() => void)[] | undefined = [];

  // Getters, since these files import this one.
  get CPPFont(): typeof CPPFont {
    return CPPFont;
  }

  get CPPVideoDecoderFFmpeg(): typeof CPPVideoDecoderFFmpeg {
    return CPPVideoDecoderFFmpeg;
  }

  /** Called once when the module can be used. */
  onRuntimeInitialized(): void {}

  /** Receives the lines that the module reports. */
  log(line: string): void {}

  /** Calls back once the module has started: at once when it already has. */
  addOnPostRun(callback: () => void): void {
    if (this.__postRun) this.__postRun.push(callback);
    else callback();
  }

  /** Grows the memory to a total size. Every growth goes through here, so a replacement sees the size first. */
  origRealloc(newTotalSize: number): unknown {
    const grown = this.__instance.grow(newTotalSize);
    this.__useMemory();
    return grown;
  }

  /** @internal Starts one form of the module. */
  async __start(form: Form): Promise<void> {
    const log = (line: string): void => this.log(line);
    const grow = (_: Instance, size: number): unknown => this.origRealloc(size);
    this.__instance = await Instance.make(form, this.TOTAL_MEMORY, grow, log);
    this.__useMemory();
    this.__jpegXr = new JpegXrCell(await Instance.make(form, this.TOTAL_MEMORY, (cell, size) => cell.grow(size), log));
    this.initialized = true;
    this.onRuntimeInitialized();
    const callbacks = this.__postRun ?? [];
    this.__postRun = undefined;
    for (const callback of callbacks) callback();
  }

  private __useMemory(): void {
    this.HEAPU8 = this.__instance.HEAPU8;
    this.HEAPU32 = this.__instance.HEAPU32;
  }

  /** Bytes in live blocks. */
  heapUsageSize(): number {
    return this.__instance.exports.heapUsageSize() >>> 0;
  }

  /** Bytes that the module's allocator has claimed from the memory. */
  heapLastSize(): number {
    return this.__instance.exports.heapLastSize() >>> 0;
  }

  /** The header of the newest live block, or 0. Its words: magic, next older header, unused, size, owner. */
  heapLastFragment(): Address {
    return this.__instance.exports.heapLastFragment() >>> 0;
  }

  compressZLIB(input: Address, length: uint): CompressionResult {
    return this.__packed(this.__instance.exports.pack(Packing.Zlib, input, length));
  }

  compressDeflate(input: Address, length: uint): CompressionResult {
    return this.__packed(this.__instance.exports.pack(Packing.Deflate, input, length));
  }

  /** Writes the 13-byte header (properties, dictionary size, length) and the LZMA data. */
  compressLZMA(input: Address, length: uint): CompressionResult {
    return this.__packed(this.__instance.exports.pack(Packing.Lzma, input, length));
  }

  /** @param expected the output's length if known, else 0; a hint that is never trusted. */
  decompressZLIB(input: Address, length: uint, expected: uint, _flag: true): CompressionResult {
    return this.__packed(this.__instance.exports.unpack(Packing.Zlib, input, length, expected));
  }

  /** Raw deflate data from offset 2 of a block that is 6 bytes longer than the data. */
  decompressInflate(block: Address, blockLength: uint, expected: uint): CompressionResult {
    return this.__packed(
      this.__instance.exports.unpack(Packing.Deflate, block + 2, Math.max(0, blockLength - 6), expected),
    );
  }

  decompressLZMA(input: Address, length: uint, expected: uint): CompressionResult {
    return this.__packed(this.__instance.exports.unpack(Packing.Lzma, input, length, expected));
  }

  /** Decodes PNG, JPEG, GIF (its first frame) and JPEG XR. */
  decode(file: Address, length: uint): ImageDecodeResult {
    const instance = this.__instance;
    const decodedResult = isJpegXr(this.HEAPU8, file, length)
      ? this.__jpegXr.run(instance, file, length, (cell, copy) => cell.decode(copy, length))
      : instance.exports.decode(file, length) !== 0;
    const result = (n: number): uint => (decodedResult ? instance.result(n) >>> 0 : 0);
    return { decodedResult, decodedData: result(0), decodedDataSize: result(1), width: result(2), height: result(3) };
  }

  /** Reads an image's size alone. */
  decodeHead(file: Address, length: uint): ImageHeadResult {
    const { exports } = this.__instance;
    const decodedHeadResult = exports.decodeHead(file, length) !== 0;
    return { decodedHeadResult, width: this.__instance.result(0) >>> 0, height: this.__instance.result(1) >>> 0 };
  }

  /** Writes one alpha byte per pixel into decoded pixels; the colour bytes stay. */
  imageAlphaJoin(image: Address, imageSize: uint, alpha: Address, alphaSize: uint): void {
    this.__instance.exports.imageAlphaJoin(image, imageSize, alpha, alphaSize);
  }

  /** The encoders take premultiplied RGBA, as bitmaps store it. */
  encodePNG(pixels: Address, length: uint, width: uint, height: uint): ImageEncodeResult {
    return this.__encode(ImageFormat.Png, pixels, length, width, height, 0);
  }

  /** @param quality 0 to 100 */
  encodeJPEG(pixels: Address, length: uint, width: uint, height: uint, quality: number): ImageEncodeResult {
    return this.__encode(ImageFormat.Jpeg, pixels, length, width, height, quality);
  }

  /** @param quantization 0 and 1 lose nothing, 100 is the coarsest */
  encodeJXR(pixels: Address, length: uint, width: uint, height: uint, quantization: number): ImageEncodeResult {
    return this.__encode(ImageFormat.JpegXr, pixels, length, width, height, quantization);
  }

  private __packed(errorCode: int): CompressionResult {
    const result = (n: number): uint => (errorCode === 0 ? this.__instance.result(n) >>> 0 : 0);
    return { errorCode, resultBuffer: result(0), resultBufferDataOffset: 0, resultBufferDataSize: result(1) };
  }

  private __encode(
    format: ImageFormat,
    pixels: Address,
    length: uint,
    width: uint,
    height: uint,
    quality: number,
  ): ImageEncodeResult {
    const instance = this.__instance;
    const encodedResult =
      format === ImageFormat.JpegXr
        ? this.__jpegXr.run(instance, pixels, length, (cell, copy) =>
            cell.encode(format, copy, length, width, height, quality),
          )
        : instance.exports.encode(format, pixels, length, width, height, quality) !== 0;
    const result = (n: number): uint => (encodedResult ? instance.result(n) >>> 0 : 0);
    return { encodedResult, encodedData: result(0), encodedDataSize: result(1) };
  }
}

export const ModuleCPP = new CodecModule();
