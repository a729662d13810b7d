/*
 * Gathers the registers that a shader's instructions touch and turns them into GLSL declarations.
 * The adding methods reduce an operand to a type, a name, a number and a usage, and `add` merges
 * repeated mentions into one entry. `toGLSL` is complete only once the last instruction has been
 * added, and it is asked separately for temporaries and for the rest.
 */
import { IllegalOperationError } from '../../core/errors/IllegalOperationError';
import { register } from '../../kernel/class';
import { MAX_PROGRAM_REGISTERS } from '../constants';
import { AGALRegisterType, type DestRegister, type SamplerRegister, type SourceRegister } from './registers';

const { ATTRIBUTE, CONSTANT, TEMPORARY, OUTPUT, VARYING, SAMPLER } = AGALRegisterType;

export type Usage = 'vec4' | 'array' | 'mat4' | 'sampler2D' | 'samplerCube';

interface Entry {
  type: int;
  name: string;
  /** An array's highest index. */
  number: int;
  usage: Usage;
}

const qualifiers: Readonly<Record<int, string>> = {
  [ATTRIBUTE]: 'attribute ',
  [CONSTANT]: 'uniform ',
  [TEMPORARY]: '\t',
  [VARYING]: 'varying ',
  [SAMPLER]: 'uniform ',
};

/** The registers of a program, for its declarations. */
export class RegisterMap {
  private readonly entries: Entry[] = [];

  /**
   * An entry is known by type and name together. A second mention with another usage throws, as
   * when `sampler0` is read first as a picture and then as a cube.
   */
  add(type: int, name: string, number: int, usage: Usage): void {
    for (const entry of this.entries) {
      if (entry.type !== type || entry.name !== name) continue;
      if (entry.usage !== usage)
        throw new IllegalOperationError('Cannot use register in multiple ways yet (mat4/vec4)');
      entry.number = Math.max(entry.number, number);
      return;
    }
    this.entries.push({ type, name, number, usage });
  }

  addDR(register: DestRegister): void {
    this.add(register.type, register.toGLSL(false), register.number, 'vec4');
  }

  addSaR(register: SamplerRegister, usage: Usage): void {
    this.add(register.type, register.toGLSL(), register.number, usage);
  }

  /** `offset`: for the further registers of an operand that has several. */
  addSR(register: SourceRegister, offset: int = 0): void {
    const { type, number } = register;
    if (!register.indirect) return this.add(type, register.toGLSL(false, offset), number + offset, 'vec4');
    const index = register.indexRegister;
    // The index register is read as well, so `vc[va0.x+4]` declares `va0` even if no other operand
    // names it.
    if (index) this.add(index.type, index.name, index.number, 'vec4');
    // One register is left for the scale of positions, since some devices have no more than the 128.
    const last = index ? MAX_PROGRAM_REGISTERS - 2 : register.indirectOffset + offset;
    // Cuts `vc0[3]` down to `vc0`, so all elements share one array entry, whose `number` grows to
    // the highest index.
    this.add(type, register.toGLSL(false).split('[')[0]!, last, 'array');
  }

  /** The declarations of the temporaries, or of everything else. */
  toGLSL(temporariesOnly: boolean): string {
    this.entries.sort((a, b) => a.type - b.type || a.number - b.number);
    return this.entries
      .filter(({ type }) => type !== OUTPUT && (type === TEMPORARY) === temporariesOnly)
      .map(({ type, name, number, usage }) => {
        // `number` is an index while GLSL wants a length: 126 becomes `vec4 vc0[127]`.
        const declared = usage === 'array' ? `vec4 ${name}[${number + 1}]` : `${usage} ${name}`;
        return `${qualifiers[type]}${declared};\n`;
      })
      .join('');
  }
}

for (const version of ['20', '10'])
  register(RegisterMap, `flash.__native.renderer3D.webgl.webgl${version}.shaders.agal::AGALWGL${version}RegisterMap`);
