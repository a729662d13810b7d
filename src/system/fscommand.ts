import { register } from '../kernel/class';
import { defineSurface } from '../kernel/surface';

/** Commands to a player's own window. Pages have none. */
export function fscommand(command: string, args: string = ''): void {}
register(fscommand, 'flash.system::fscommand');

export const FSCommand = defineSurface('flash.system::FSCommand', Object, {
  static: { missing: { _fscommand: ['void', 'String', 'String'] } },
});
