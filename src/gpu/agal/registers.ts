/** The operands of the 3D interface's shader bytecode, and their texts in GLSL. */
import { IllegalOperationError } from '../../core/errors/IllegalOperationError';
import { register } from '../../kernel/class';
import { defineConstants } from '../../kernel/constants';
import { WContext3DWrapMode } from '../constants';
import { minFilters, WGL10SamplerState, WGL20SamplerState, wraps, type WSamplerState } from '../WSamplerState';

const home = 'flash.__native.renderer3D.shaders.agal';

/** As the bytecode numbers them. */
export const AGALRegisterType = defineConstants(`${home}::AGALRegisterType`, {
  ATTRIBUTE: 0,
  CONSTANT: 1,
  TEMPORARY: 2,
  OUTPUT: 3,
  VARYING: 4,
  SAMPLER: 5,
});

export const AGALProgramType = defineConstants(`${home}::AGALProgramType`, { VERTEX: 0, FRAGMENT: 1 });

/** A 64-bit field of an instruction. */
export type Field = readonly [low: int, high: int];

/** Where GLSL names registers: by program type, then by register type. */
const prefixes: Readonly<Record<int, readonly string[]>> = {
  [AGALProgramType.VERTEX]: ['va', 'vc', 'vt', 'output_', 'v', 'sampler'],
  [AGALProgramType.FRAGMENT]: ['va', 'fc', 'ft', 'output_', 'v', 'sampler'],
};

function prefixFromType(type: int, programType: int): string {
  const prefix = prefixes[programType]![type];
  if (prefix === undefined) throw new IllegalOperationError('Invalid data!');
  return prefix;
}

const outputs: Readonly<Record<int, string>> = {
  [AGALProgramType.VERTEX]: 'gl_Position',
  [AGALProgramType.FRAGMENT]: 'gl_FragColor',
};

const IDENTITY_SWIZZLE = 0xe4;
/** All four components. */
export const ALL = 15;

const lanesOf = (mask: int): int[] => [0, 1, 2, 3].filter(lane => mask & (1 << lane));

/** The components of a mask as a suffix: ".xz" for 5. */
export const maskSuffix = (mask: int): string =>
  `.${lanesOf(mask)
    .map(lane => 'xyzw'[lane])
    .join('')}`;

export abstract class Register {
  type: int = 0;
  number: int = 0;
  /** Bit n: component n is written. */
  mask: int = 0;

  constructor(readonly programType: int) {}

  abstract toGLSL(withComponents?: boolean, offset?: int): string;

  protected get name(): string {
    return prefixFromType(this.type, this.programType);
  }
}

export class DestRegister extends Register {
  static parse(word: int, programType: int): DestRegister {
    const register = new DestRegister(programType);
    register.number = word & 0xffff;
    register.mask = (word >> 16) & 15;
    register.type = (word >> 24) & 15;
    return register;
  }

  toGLSL(withComponents: boolean = true): string {
    const name = this.type === AGALRegisterType.OUTPUT ? outputs[this.programType]! : `${this.name}${this.number}`;
    return withComponents && this.mask !== ALL ? name + maskSuffix(this.mask) : name;
  }
}

/** An index that is known: `toIndirect` made it. */
const CONSTANT_INDEX = -1;

export class SourceRegister extends Register {
  /** Four component numbers of two bits. */
  swizzle: int = 0;
  indirect: boolean = false;
  indirectOffset: int = 0;
  indexRegisterType: int = 0;
  indexRegisterComponent: int = 0;

  /** `mask`: the components that the instruction writes. */
  static parse([low, high]: Field, programType: int, mask: int): SourceRegister {
    const register = new SourceRegister(programType);
    register.number = low & 0xffff;
    register.indirectOffset = (low >> 16) & 0xff;
    register.swizzle = low >>> 24;
    register.type = high & 15;
    register.indexRegisterType = (high >> 8) & 15;
    register.indexRegisterComponent = (high >> 16) & 3;
    register.indirect = high < 0;
    register.mask = mask;
    return register;
  }

  /** Reads the register as an element of its file, which has to be an array because of some other source. */
  toIndirect(): void {
    if (this.indirect) return;
    this.indirect = true;
    this.indirectOffset = this.number;
    this.indexRegisterType = CONSTANT_INDEX;
    this.number = 0;
  }

  /** The register that holds the index, if one does. */
  get indexRegister(): { type: int; name: string; number: int } | null {
    if (!this.indirect || this.indexRegisterType === CONSTANT_INDEX) return null;
    const { indexRegisterType: type, number } = this;
    return { type, name: `${prefixFromType(type, this.programType)}${number}`, number };
  }

  /** Only components that the instruction writes are named. `offset` counts registers. */
  toGLSL(withComponents: boolean = true, offset: int = 0): string {
    if (this.type === AGALRegisterType.OUTPUT) return outputs[this.programType]!;
    const text = this.indirect ? `${this.name}0[${this.indexText(offset)}]` : `${this.name}${this.number + offset}`;
    if (!withComponents || (this.swizzle === IDENTITY_SWIZZLE && this.mask === ALL)) return text;
    const letters = lanesOf(this.mask).map(lane => 'xyzw'[(this.swizzle >> (2 * lane)) & 3]);
    return `${text}.${letters.join('')}`;
  }

  private indexText(offset: int): string {
    const index = this.indexRegister;
    const constant = this.indirectOffset + offset;
    if (!index) return `${constant}`;
    return `int(${index.name}.${'xyzw'[this.indexRegisterComponent]})${constant ? `+${constant}` : ''}`;
  }
}

export class SamplerRegister extends Register {
  /** In levels of detail. */
  lodBias: number = 0;
  textureFormat: int = 0;
  /** 0 is a plain texture, 1 a cube. */
  dimension: int = 0;
  /** Flags: 1 centroid sampling, 4 leave the unit's own state. */
  special: int = 0;
  wrapMode: int = 0;
  mipmap: int = 0;
  filter: int = 0;

  static parse([low, high]: Field, programType: int): SamplerRegister {
    const register = new SamplerRegister(programType);
    register.number = low & 0xffff;
    register.lodBias = ((low << 8) >> 24) / 8;
    register.type = high & 15;
    register.textureFormat = (high >> 8) & 15;
    register.dimension = (high >> 12) & 15;
    register.special = (high >> 16) & 15;
    register.wrapMode = (high >> 20) & 15;
    register.mipmap = (high >> 24) & 15;
    register.filter = high >>> 28;
    return register;
  }

  toGLSL(): string {
    return `${this.name}${this.number}`;
  }

  /** For a context of the version. */
  toSamplerState(version: 1 | 2): WSamplerState {
    const { filter, mipmap, wrapMode, special } = this;
    // Filter and mip filter are numbered as ours; the anisotropic filters and mixed wrap modes are not for programs.
    const minFilter = minFilters[mipmap];
    if (filter > 1 || minFilter === undefined || wrapMode > 1) throw new IllegalOperationError();
    const wrap = wrapMode ? WContext3DWrapMode.REPEAT : WContext3DWrapMode.CLAMP;
    const ignored = (special & 4) !== 0;
    if (version === 2) return new WGL20SamplerState(filter, mipmap, wrap, ignored);
    const [s, t] = wraps[wrap]!;
    const magFilter = minFilters[0]! + filter;
    return new WGL10SamplerState(minFilter + filter, magFilter, s, t, this.lodBias, 0, ignored, (special & 1) !== 0);
  }
}

for (const version of ['20', '10'])
  for (const [name, cls] of Object.entries({ Register, DestRegister, SourceRegister, SamplerRegister }))
    register(cls, `flash.__native.renderer3D.webgl.webgl${version}.shaders.agal::AGALWGL${version}${name}`);
