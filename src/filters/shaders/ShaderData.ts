import { ByteArray } from '../../core/utils/ByteArray';
import { as3 } from '../../kernel/class';
import { trace } from '../../kernel/log';
import { native, version } from '../../kernel/metaTags';
import { strict } from '../../kernel/types';
import { writeBlend, writeFilter } from './kernelPrograms';
import { ShaderInput } from './ShaderInput';
import { ShaderParameter } from './ShaderParameter';

/** The first register of the parameters: those before it hold the sizes of the inputs. */
const FIRST_PARAMETER = 3;

/** What a parameter of each type takes of its register. Others take all of it. */
const readings = new Map([
  ['float', (register: string) => `${register}.x`],
  ['float2', register => `${register}.xy`],
  ['float3', register => `${register}.xyz`],
  ['int', register => `int(${register}.x)`],
  ['int2', register => `ivec2(${register}.xy)`],
  ['int3', register => `ivec3(${register}.xyz)`],
  ['int4', register => `ivec4(${register})`],
  ['bool', register => `bool(${register}.x)`],
  ['bool2', register => `bvec2(${register}.xy)`],
  ['bool3', register => `bvec3(${register}.xyz)`],
  ['bool4', register => `bvec4(${register})`],
]);

/** A value in a parameter's description. */
function valueOf(text: string): number {
  return text.includes('int') ? Number(/\(([^)]*)\)/.exec(text)?.[1]) | 0 : Number(text);
}

/** Both sides of the one colon, or null. */
function pairOf(text: string): [key: string, value: string] | null {
  const parts = text.split(':').map(part => part.trim());
  return parts.length === 2 ? (parts as [string, string]) : null;
}

/**
 * What the text of a Pixel Bender kernel declares. Its metadata, parameters and inputs are members under their own names. The text is
 * searched for delimiters, not parsed: words stand one blank apart, and there are no comments before the output.
 */
export class ShaderData {
  static {
    as3(this, 'flash.display::ShaderData', {
      final: true,
      dynamic: true,
      meta: [native('ShaderDataObject', 'ShaderDataClass'), version('10')],
    });
  }
  private static count: int = 0;

  _params: ShaderParameter[] = [];
  _inputs: ShaderInput[] = [];
  private _ready: boolean = false;
  private _output: string = '';
  private _shaderPBK: string = '';
  private _shaderPBKPos: int = 0;
  private _shaderPBKCodeBegin: int = 0;
  private _shaderPBKCodeEnd: int = 0;
  /** @internal No other kernel has it. */
  readonly __serial: int = ++ShaderData.count;
  private readonly __names = new Set<string>();

  constructor(code: ByteArray) {
    this._ready = this.__parsePBK(strict(code, ByteArray));
  }

  /** @internal The whole text was understood. */
  get __ready(): boolean {
    return this._ready;
  }

  /** @internal */
  __parsePBK(code: ByteArray | null): boolean {
    const fault = this.__findFault(code);
    if (fault) trace(fault);
    return !fault;
  }

  private __findFault(code: ByteArray | null): string | null {
    if (!code?.length) return 'shader data is empty';
    if (this.__isHeadPBJ(code)) return "shader data in '.pbj' format, '.pbk' is expected!";
    code.position = 0;
    this._shaderPBK = code.readUTFBytes(code.length);
    if (!this.__parseMetaData()) return 'shader has incorrect metadata';
    return this.__parseShader() ? null : 'shader has incorrect format';
  }

  /** @internal Compiled kernels begin so. */
  __isHeadPBJ(code: ByteArray): boolean {
    const bytes = code.__data();
    return bytes.length > 1 && bytes[0] === 0xa5 && bytes[1] === 0x01;
  }

  /** Adds a member. Those of the object itself can't be replaced, which is why their names are none that kernels use. */
  private __keep(name: string, value: unknown): boolean {
    if (name in this && !this.__names.has(name)) return false;
    this.__names.add(name);
    (this as any)[name] = value;
    return true;
  }

  /** The texts that end with a ";" before `end`. */
  private __itemsIn(start: int, end: int): string[] {
    const items: string[] = [];
    for (let next = this.__find(';', start); next < end; next = this.__find(';', start)) {
      items.push(this._shaderPBK.slice(start, next));
      start = next + 1;
    }
    return items;
  }

  /** What is not there lies at the end. */
  private __find(text: string, from: int): int {
    const index = this._shaderPBK.indexOf(text, from);
    return index < 0 ? this._shaderPBK.length : index;
  }

  /** @internal `<languageVersion : 1.0;> kernel Name < key : "value"; >` */
  __parseMetaData(): boolean {
    const text = this._shaderPBK;
    const start = this.__find('<', 0);
    const end = this.__find('>', start);
    const open = this.__find('<', end);
    const close = this.__find('>', open);
    if (close === text.length) return false;
    const language = pairOf(this.__itemsIn(start + 1, end)[0] ?? '');
    if (language?.[0] !== 'languageVersion' || language[1] !== '1.0') return false;
    const [word, name] = text
      .slice(end + 1, open)
      .trim()
      .split(' ');
    if (word !== 'kernel' || !this.__keep('name', name)) return false;
    this._shaderPBKPos = close + 1;
    return this.__itemsIn(open + 1, close).every(item => {
      const pair = pairOf(item)?.map(part => part.replace(/^"|"$/g, ''));
      return pair !== undefined && this.__keep(pair[0]!, pair[1]);
    });
  }

  /** @internal The declarations up to that of the output, and the body behind it. */
  __parseShader(): boolean {
    const text = this._shaderPBK;
    const begin = this.__find('{', this._shaderPBKPos) + 1;
    const last = this.__find(';', this.__find('output', begin));
    if (last === text.length) return false;
    for (let start = begin, end: int; start <= last; start = end + 1) {
      end = this.__find(';', start);
      const open = this.__find('<', start);
      const isDescribed = open < end;
      if (isDescribed) end = this.__find(';', this.__find('>', open));
      const words = text
        .slice(start, isDescribed ? open : end)
        .trim()
        .split(' ');
      const items = isDescribed ? this.__itemsIn(open + 1, end).map(pairOf) : [];
      if (words.length !== 3 || items.includes(null)) return false;
      const values = isDescribed ? new Map(items as [string, string][]) : null;
      if (!this.__declare(words as [string, string, string], values)) return false;
    }
    this._shaderPBKCodeBegin = last + 1;
    this._shaderPBKCodeEnd = Math.max(text.lastIndexOf('}'), last + 1);
    return true;
  }

  private __declare([kind, type, name]: [string, string, string], values: Map<string, string> | null): boolean {
    const listOf = (key: string): unknown[] | null => {
      const value = values?.get(key);
      return values && [value === undefined ? undefined : valueOf(value)];
    };
    if (kind === 'parameter') {
      const range = [listOf('minValue'), listOf('maxValue'), listOf('defaultValue')] as const;
      const parameter = new ShaderParameter(name, type, ...range, this._params.length);
      this._params.push(parameter);
      return this.__keep(name, parameter);
    }
    if (kind === 'input') {
      const input = new ShaderInput(name, 4, this._inputs.length);
      this._inputs.push(input);
      return this.__keep(name, input);
    }
    if (kind === 'output') this._output = name;
    return true;
  }

  private get __body(): string {
    return this._shaderPBK.slice(this._shaderPBKCodeBegin, this._shaderPBKCodeEnd);
  }

  /** @internal The program that filters, from its own uniforms on. */
  __fragmentShaderGLSL(): string {
    const { _params: parameters, _inputs: inputs } = this;
    const definitions = parameters.map((parameter, i) => {
      const register = `fc${(parameter.__registerIndex = FIRST_PARAMETER + i)}`;
      const meaning = readings.get(parameter.type!)?.(register) ?? register;
      return { name: parameter.__name!, meaning };
    });
    inputs.forEach((input, i) => {
      input.__registerIndex = i;
      const size = i < FIRST_PARAMETER ? i : 0;
      definitions.push({ name: input.__name!, meaning: `fs${i}, fc${size}.zw` });
    });
    definitions.push({ name: this._output, meaning: 'gl_FragColor' });
    const uniforms = [
      ...parameters.map(({ __registerIndex: register }) => `uniform vec4 fc${register};\n`),
      // The first one is declared in all programs.
      ...inputs.slice(1).map(({ __registerIndex: unit }) => `uniform sampler2D fs${unit};\n`),
    ];
    return writeFilter(uniforms.join(''), definitions, this.__body);
  }

  /** @internal The program that blends. The kernel's inputs are called `src` and `dst` there, whatever it has declared. */
  __fragmentBlendShaderGLSL(): string {
    const definitions = [
      { name: 'src', meaning: 'fs0, fc0' },
      { name: 'dst', meaning: 'fs1, fc1' },
      { name: this._output, meaning: 'gl_FragColor' },
    ];
    return writeBlend(definitions, this.__body.replace('evaluatePixel()', 'evaluatePixel(vec2 fc1, vec2 fc0)'));
  }
}
