/*
 * Translates shader bytecode to GLSL. `readAGAL` checks the header and parses the instructions,
 * `makeArrays` settles whether constants are separate uniforms or one array, and `writeCommand`
 * turns each instruction into a statement while noting its registers in a `RegisterMap`. The
 * declarations come from that map, so they can be made only after the body. Parsed registers are
 * changed along the way, which is why each conversion parses the bytes afresh.
 */
import { IllegalOperationError } from '../../core/errors/IllegalOperationError';
import type { ByteArray } from '../../core/utils/ByteArray';
import { Endian } from '../../core/utils/Endian';
import { register } from '../../kernel/class';
import { bestPrecision } from '../precision';
import type { WSamplerState } from '../WSamplerState';
import { DDX, DDY, operations, TEX } from './operations';
import { RegisterMap } from './RegisterMap';
import {
  AGALProgramType,
  AGALRegisterType,
  ALL,
  DestRegister,
  maskSuffix,
  SamplerRegister,
  SourceRegister,
  type Field,
} from './registers';

const MAGIC = 0xa0;
const SHADER_TYPE = 0xa1;

/**
 * `source2` is a `SamplerRegister` just when `opcode` is `TEX`; the casts further down rest on
 * that.
 */
class Command {
  constructor(
    readonly opcode: int,
    readonly destination: DestRegister,
    readonly source1: SourceRegister,
    readonly source2: SourceRegister | SamplerRegister,
  ) {}
}

/** What stands before the program. It is written in the older dialect; the newer one knows its words by other names. */
const headers = {
  1: {
    [AGALProgramType.VERTEX]: '',
    [AGALProgramType.FRAGMENT]: bestPrecision,
  },
  2: {
    [AGALProgramType.VERTEX]: `#version 300 es
#define attribute in
#define varying out
#define texture2D texture
#define textureCube texture
`,
    [AGALProgramType.FRAGMENT]: `#version 300 es
${bestPrecision}#define varying in
#define texture2D texture
#define textureCube texture
#define gl_FragColor fragColor
out vec4 fragColor;
`,
  },
} as const;

/**
 * The GLSL of a shader in the 3D interface's bytecode, for a context of the version. The states that the program wants its
 * samplers to have go into the list, under their units.
 */
export function convertAGAL(
  gl: WebGLRenderingContext,
  version: 1 | 2,
  bytes: ByteArray,
  samplerStates?: WSamplerState[],
): string {
  const { isVertex, commands } = readAGAL(bytes);
  const map = new RegisterMap();
  const body = commands.map(command => `\t${writeCommand(command, map)}\n`).join('');
  // Units that no instruction samples stay holes in the list. If several instructions sample one
  // unit, the state of the last one stands.
  if (samplerStates)
    for (const { opcode, source2 } of commands)
      if (opcode === TEX) samplerStates[source2.number] = (source2 as SamplerRegister).toSamplerState(version);

  let header: string = headers[version][isVertex ? AGALProgramType.VERTEX : AGALProgramType.FRAGMENT];
  // GLSL ES 1.00 has derivatives only as an extension, to be enabled both on the context and in
  // the source. The directive must come before other code, hence ahead of the precision lines.
  // GLSL ES 3.00 has them built in.
  if (version === 1 && commands.some(({ opcode }) => opcode === DDX || opcode === DDY)) {
    gl.getExtension('OES_standard_derivatives');
    header = `#extension GL_OES_standard_derivatives : enable\n${header}`;
  }
  const declarations = map.toGLSL(false);
  const main = `void main() {\n${map.toGLSL(true)}${body}`;
  // The scale is applied after the whole body, since any instruction may write the position. Its
  // uniform is declared here because the map knows only registers of the bytecode.
  return isVertex
    ? `${header}${declarations}uniform vec4 vcPositionScale;\n${main}\tgl_Position *= vcPositionScale;\n}\n`
    : `${header}${declarations}${main}}\n`;
}

function readAGAL(bytes: ByteArray): { isVertex: boolean; commands: Command[] } {
  // The caller's byte order is put back even when parsing throws; the position is not.
  const { endian } = bytes;
  bytes.endian = Endian.LITTLE_ENDIAN;
  bytes.position = 0;
  try {
    const magic = bytes.readUnsignedByte();
    bytes.readUnsignedInt();
    if (magic !== MAGIC || bytes.readUnsignedByte() !== SHADER_TYPE)
      throw new IllegalOperationError(
        `A shader begins with byte 0x${magic.toString(16)}; it must be 0xa0, and byte 5 0xa1`,
      );
    const programType = bytes.readUnsignedByte() === 0 ? AGALProgramType.VERTEX : AGALProgramType.FRAGMENT;
    const commands: Command[] = [];
    while (bytes.bytesAvailable) commands.push(readCommand(bytes, programType));
    // Must wait for the last instruction, because an index there also changes how earlier
    // constants are written.
    makeArrays(commands);
    return { isVertex: programType === AGALProgramType.VERTEX, commands };
  } finally {
    bytes.endian = endian;
  }
}

function readCommand(bytes: ByteArray, programType: int): Command {
  // An instruction takes 24 bytes: four each for opcode and destination, eight for each source.
  // All are read even if the operation needs fewer, which keeps the next instruction in step.
  const opcode = bytes.readInt();
  const destination = DestRegister.parse(bytes.readInt(), programType);
  const field = (): Field => [bytes.readInt(), bytes.readInt()];
  const source1 = SourceRegister.parse(field(), programType, destination.mask);
  const source2 =
    opcode === TEX
      ? SamplerRegister.parse(field(), programType)
      : SourceRegister.parse(field(), programType, destination.mask);
  return new Command(opcode, destination, source1, source2);
}

/** The sources that an instruction really reads; the bytecode has room for two in each. */
function sourcesOf({ opcode, source1, source2 }: Command): SourceRegister[] {
  if (opcode === TEX) return [source1];
  return [source1, source2 as SourceRegister].slice(0, operations[opcode]?.sources ?? 0);
}

/** Constants of which one is chosen by an index are an array, so all reads of constants go through it. */
function makeArrays(commands: readonly Command[]): void {
  const constants = commands.flatMap(sourcesOf).filter(({ type }) => type === AGALRegisterType.CONSTANT);
  // With `vc[va0.x+4]` anywhere in the program, a plain `vc3` becomes `vc0[3]`.
  if (constants.some(({ indirect }) => indirect)) for (const constant of constants) constant.toIndirect();
}

function writeCommand(command: Command, map: RegisterMap): string {
  const { opcode, destination, source1, source2 } = command;
  if (opcode === TEX) return writeTexture(destination, source1, source2 as SamplerRegister, map);
  const operation = operations[opcode];
  if (!operation) throw new IllegalOperationError(`Shader instruction 0x${opcode.toString(16)} is not known`);
  const texts: string[] = [];
  for (const source of sourcesOf(command)) {
    // In `dp3 vt3.x, va0, vc5` the sources arrive with the destination's mask `x`, but the dot
    // product needs `xyz`. `assign` then cuts the result to `.x`.
    if (operation.reads) source.mask = operation.reads;
    // Only the second operand of a matrix spans registers: `m44 vt3, va0, vc5` gives five texts,
    // `va0` and `vc5` to `vc8`.
    const rows = source === source2 ? (operation.rows ?? 1) : 1;
    for (let row = 0; row < rows; row++) {
      map.addSR(source, row);
      texts.push(source.toGLSL(true, row));
    }
  }
  const result = operation.glsl(texts[0] ?? '', ...texts.slice(1));
  // Returns before the destination is added, so `kil` or `eif` declares no register for its unused
  // field.
  if (operation.statement) return result;
  map.addDR(destination);
  return assign(destination, result, !!operation.reads);
}

function writeTexture(
  destination: DestRegister,
  coordinates: SourceRegister,
  sampler: SamplerRegister,
  map: RegisterMap,
): string {
  const isCube = sampler.dimension === 1;
  // A cube is looked up by a direction `xyz`, a picture by `xy`, whatever the destination's mask
  // is.
  coordinates.mask = isCube ? 7 : 3;
  map.addSR(coordinates);
  map.addSaR(sampler, isCube ? 'samplerCube' : 'sampler2D');
  map.addDR(destination);
  // Only fragment shaders know a bias.
  const bias =
    sampler.lodBias && sampler.programType === AGALProgramType.FRAGMENT ? `, ${sampler.lodBias.toFixed(3)}` : '';
  // A bias of 2 is written as `2.000`, since GLSL ES 1.00 doesn't turn an integer into a float by
  // itself.
  const read = `${isCube ? 'textureCube' : 'texture2D'}(${sampler.toGLSL()}, ${coordinates.toGLSL()}${bias})`;
  return assign(destination, read, true);
}

/** `whole`: the value has four components, whatever is written. */
const assign = (destination: DestRegister, value: string, whole: boolean): string =>
  `${destination.toGLSL()} = ${value}${whole && destination.mask !== ALL ? maskSuffix(destination.mask) : ''};`;

for (const version of ['20', '10']) {
  const home = `flash.__native.renderer3D.webgl.webgl${version}.shaders.agal::AGALWGL${version}`;
  register(convertAGAL, `${home}Converter`);
  register(Command, `${home}Command`);
}
