import { Error } from '../errors';
import type { Address } from './ModuleCPP';

/** The functions of the module's C side. Numbers are 32-bit integers unless named as matrix entries. */
export interface Exports {
  __wasm_call_ctors(): void;
  readonly __indirect_function_table: { get(index: number): (...args: number[]) => number };
  stackSave(): number;
  stackRestore(pointer: number): void;
  setThrew(threw: number, value: number): void;

  resultsAddress(): Address;
  getBuffer(size: number, owner: number): Address;
  freeBuffer(address: Address): void;
  heapUsageSize(): number;
  heapLastSize(): number;
  heapLastFragment(): Address;

  pack(packing: number, input: Address, length: number): number;
  unpack(packing: number, input: Address, length: number, expected: number): number;

  decode(file: Address, length: number): number;
  decodeHead(file: Address, length: number): number;
  imageAlphaJoin(image: Address, imageSize: number, alpha: Address, alphaSize: number): void;
  encode(format: number, pixels: Address, length: number, width: number, height: number, level: number): number;

  fontLoad(file: Address): Address;
  fontDelete(face: Address): void;
  fontGlyph(face: Address, code: number): number;
  fontKern(face: Address, left: number, right: number): number;
  fontBox(face: Address, glyph: number, a: number, b: number, c: number, d: number): void;
  fontRender(
    target: Address,
    face: Address,
    glyph: number,
    a: number,
    b: number,
    c: number,
    d: number,
    width: number,
    height: number,
    border: number,
  ): Address;

  videoNew(): Address;
  videoDelete(video: Address): void;
  videoInit(video: Address, codec: number): number;
  videoInitFile(video: Address, file: Address, length: number): number;
  videoPush(video: Address, frame: Address, length: number): number;
  videoPushNext(video: Address): number;
  videoPop(video: Address): void;
  videoDecode(video: Address): number;
  videoReceive(video: Address, target: Address, length: number, stride: number): number;
}

/** What either form of the module works on. */
export interface Memory {
  readonly buffer: ArrayBuffer;
  grow(pages: number): number;
}

type Import = (...args: number[]) => unknown;
export type Imports = Record<string, Import | Memory>;

/** One form of the module, ready to be instantiated any number of times. */
export interface Form {
  makeMemory(size: number): Memory;
  instantiate(imports: Imports): Promise<Exports>;
}

const PAGE = 65536;
const MAX_MEMORY = 536870912;

/** Thrown by the C side's longjmp, caught by the call that stands for its setjmp. */
const LONG_JUMP = { toString: () => 'longjmp without setjmp' };

/** The module running in a memory of its own, with the few services it needs from outside. */
export class Instance {
  exports!: Exports;
  HEAPU8!: Uint8Array<ArrayBuffer>;
  HEAPU32!: Uint32Array<ArrayBuffer>;
  private results_!: number;

  private constructor(
    private memory: Memory,
    private log: (line: string) => void,
  ) {
    this.refresh();
  }

  /**
   * @param resize is asked for every growth, with the new total size; it calls `grow`
   * @param log receives what the module reports
   */
  static async make(
    form: Form,
    size: number,
    resize: (instance: Instance, size: number) => void,
    log: (line: string) => void,
  ): Promise<Instance> {
    const instance = new Instance(form.makeMemory(size), log);
    instance.exports = await form.instantiate(instance.imports(resize));
    instance.exports.__wasm_call_ctors();
    instance.results_ = instance.exports.resultsAddress() >>> 2;
    return instance;
  }

  /** The n-th further result of the last call, signed. */
  result(n: number): int {
    return this.HEAPU32[this.results_ + n] | 0;
  }

  /** The first further results of the last call, signed. */
  results(count: number): int[] {
    return Array.from({ length: count }, (_, n) => this.result(n));
  }

  setResult(n: number, value: number): void {
    this.HEAPU32[this.results_ + n] = value;
  }

  /** Grows the memory to a total size; false when there is no more. */
  grow(size: number): boolean {
    try {
      this.memory.grow(Math.ceil((size - this.HEAPU8.length) / PAGE));
    } catch {
      return false;
    }
    this.refresh();
    return this.HEAPU8.length >= size;
  }

  private refresh(): void {
    this.HEAPU8 = new Uint8Array(this.memory.buffer);
    this.HEAPU32 = new Uint32Array(this.memory.buffer);
  }

  private imports(resize: (instance: Instance, size: number) => void): Imports {
    // A C function that calls setjmp has its calls made from here, so that longjmp can end them.
    const invoke: Import = (index, ...args) => {
      const { exports } = this;
      const stack = exports.stackSave();
      try {
        return exports.__indirect_function_table.get(index)(...args);
      } catch (thrown) {
        exports.stackRestore(stack);
        if (thrown !== LONG_JUMP) throw thrown;
        exports.setThrew(1, 0);
        return 0;
      }
    };
    const stop = (reason: string) => (): never => {
      throw new Error(`Codec module: ${reason}`);
    };
    // Files, clocks and the like: the libraries mention them, and do without.
    const missing: Import = () => -1;
    let upper = 0;
    const services: Imports = {
      memory: this.memory,
      hostLog: line => this.log(this.text(line)),
      emscripten_memcpy_big: (to, from, count) => void this.HEAPU8.copyWithin(to, from, from + count),
      emscripten_resize_heap: needed => {
        const least = needed >>> 0;
        // A fifth more than there is keeps growth rare; when that is refused, the least may still be had.
        for (const wanted of [Math.max(least, this.HEAPU8.length * 1.2), least]) {
          const size = Math.min(Math.ceil(wanted / PAGE) * PAGE, MAX_MEMORY);
          if (size >= least) resize(this, size);
          if (this.HEAPU8.length >= least) return 1;
        }
        return 0;
      },
      _emscripten_throw_longjmp: () => {
        throw LONG_JUMP;
      },
      // The upper half of a 64-bit result.
      setTempRet0: value => void (upper = value),
      getTempRet0: () => upper,
      abort: stop('aborted'),
      exit: stop('left'),
      __assert_fail: stop('an assertion failed'),
    };
    return new Proxy(services, {
      get: (own, name: string) => own[name] ?? (name.startsWith('invoke_') ? invoke : missing),
    });
  }

  private text(address: Address): string {
    const end = this.HEAPU8.indexOf(0, address);
    return String.fromCharCode(...this.HEAPU8.subarray(address, end));
  }
}
