import { defineConstants } from '../kernel/constants';
import { blendModes } from './blendModes';

type Modes = typeof blendModes;
/** Scripts know a single normal mode, and none that has no name. */
type Names = {
  [
    M in keyof Modes as Modes[M] extends { name: string } ? (M extends `NORMAL_${string}` ? 'NORMAL' : M) : never
  ]: Modes[M] extends { name: infer Name } ? Name : never;
};
const names = Object.entries(blendModes).flatMap(([mode, row]) =>
  'name' in row ? [[mode.replace(/^NORMAL_.*/, 'NORMAL'), row.name]] : [],
);

/** The public names of blend modes. The runtime works with the numbers of the movie format's BlendMode. */
export const BlendMode = defineConstants('flash.display::BlendMode', Object.fromEntries(names) as Names, {
  final: true,
});
