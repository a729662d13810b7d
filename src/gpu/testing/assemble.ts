/** Writes shader bytecode from the published assembly language, for tests. */
import { ByteArray } from '../../core/utils/ByteArray';
import { Endian } from '../../core/utils/Endian';

/** By number; "-" is none. */
const opcodes =
  'mov add sub mul div rcp min max frc sqt rsq pow log exp nrm sin cos crs dp3 dp4 abs neg sat m33 m44 m34 ddx ddy ife ine ifg ifl els eif - - - - - kil tex sge slt sgn seq sne'.split(
    ' ',
  );
/**
 * Registers of the two stages share numbers, as `vc` and `fc` do; the stage byte in the header
 * tells them apart.
 */
const types: Record<string, int> = { va: 0, vc: 1, fc: 1, vt: 2, ft: 2, op: 3, oc: 3, v: 4, fs: 5 };
/** Shifts and values in the upper word of a sampler. */
const samplerFlags: Record<string, [shift: int, value: int]> = {
  '2d': [12, 0],
  cube: [12, 1],
  centroid: [16, 1],
  ignoresampler: [16, 4],
  repeat: [20, 1],
  mipnearest: [24, 1],
  miplinear: [24, 2],
  linear: [28, 1],
  anisotropic2x: [28, 2],
};

const lane = (component: string): int => 'xyzw'.indexOf(component);

function destination(text: string): int {
  // `ft0.xy` gives number 0, mask 3 and type 2, together 0x02030000. Without lanes the mask is 15.
  const [, name = '', number = '0', lanes = 'xyzw'] = /^([a-z]+)(\d*)(?:\.([xyzw]+))?$/.exec(text)!;
  const mask = lanes.split('').reduce((bits, component) => bits | (1 << lane(component)), 0);
  return +number | (mask << 16) | (types[name]! << 24);
}

function source(text: string): [int, int] {
  const sampler = /^fs(\d+) *<(.*)>$/.exec(text);
  if (sampler) {
    let flags = types.fs!;
    let bias = 0;
    // `<cube,linear,miplinear>` gives 0x12001005. A number is a bias in eighths, in one byte: -1
    // becomes 248. Other words, such as `clamp`, change nothing and leave their field at 0.
    for (const word of sampler[2]!.split(/[ ,]+/)) {
      const flag = samplerFlags[word];
      if (flag) flags |= flag[1] << flag[0];
      else if (Number(word)) bias = (Number(word) * 8) & 255;
    }
    return [+sampler[1]! | (bias << 16), flags];
  }
  const indexed = /^([a-z]+)\[([a-z]+)(\d+)\.([xyzw])(?:\+(\d+))?\](?:\.([xyzw]+))?$/.exec(text);
  const [, name = '', number = '0', lanes = ''] = indexed
    ? ['', indexed[1], indexed[3], indexed[6]]
    : /^([a-z]+)(\d*)(?:\.([xyzw]+))?$/.exec(text)!;
  // The last lane fills up the rest: `.xy` becomes `xyyy`, which packs to 0x54 at two bits a lane.
  // Without lanes, 0xe4 stands for `xyzw`.
  const components = lanes.padEnd(4, lanes.slice(-1)).split('');
  const swizzle = lanes ? components.reduce((bits, component, i) => bits | (lane(component) << (2 * i)), 0) : 0xe4;
  const low = +number | (+(indexed?.[5] ?? 0) << 16) | (swizzle << 24);
  // For `fc[ft1.x+3]` the lower word holds register 1 and offset 3. This one holds the type of
  // `ft`, the lane x and, in bit 31, the mark of an indirect access.
  const index = indexed ? (types[indexed[2]!]! << 8) | (lane(indexed[4]!) << 16) | (1 << 31) : 0;
  return [low, types[name]! | index];
}

/** One instruction a line: `assemble('vertex', 'm44 op, va0, vc0\nmov v0, va1')`. */
export function assemble(stage: 'vertex' | 'fragment', text: string): ByteArray {
  const bytes = new ByteArray();
  bytes.endian = Endian.LITTLE_ENDIAN;
  bytes.writeByte(0xa0);
  bytes.writeInt(1);
  bytes.writeByte(0xa1);
  bytes.writeByte(stage === 'vertex' ? 0 : 1);
  for (const line of text.trim().split('\n')) {
    const [, operation = '', rest = ''] = /^ *(\w+) *(.*)$/.exec(line)!;
    // Commas between `<` and `>` belong to a sampler and don't separate operands.
    const operands = rest ? rest.split(/, *(?![^<]*>)/) : [];
    const writes = !['kil', 'ife', 'ine', 'ifg', 'ifl', 'els', 'eif'].includes(operation);
    // An instruction has six words: operation, destination and two for each of two sources. What
    // it lacks is written as zeros, so all are 24 bytes long.
    const words = [opcodes.indexOf(operation), writes ? destination(operands.shift()!) : 0];
    for (const word of [...words, ...[0, 1].flatMap(i => (operands[i] ? source(operands[i]!) : [0, 0]))])
      bytes.writeInt(word);
  }
  return bytes;
}
