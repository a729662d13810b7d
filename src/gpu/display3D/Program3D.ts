/*
 * Wraps a native program that is created empty in the constructor and gets its code by `upload`.
 * `Context3D.setProgram` takes the native program out through `__native()`.
 */
import { ByteArray } from '../../core/utils/ByteArray';
import { as3 } from '../../kernel/class';
import { api, native, tag } from '../../kernel/metaTags';
import { strict } from '../../kernel/types';
import type { WProgram3D } from '../WProgram3D';
import type { WSamplerState as SamplerState } from '../WSamplerState';
import { Context3D } from './Context3D';

/** A vertex and a fragment program. */
export class Program3D {
  static {
    as3(this, 'flash.display3D::Program3D', {
      final: true,
      meta: [native('Program3DObject', 'Program3DClass', { construct: 'native' }), api('674')],
      memberMeta: { __setSamplerState: [tag('internal', {})] },
    });
  }

  private readonly __wProgram: WProgram3D;

  constructor(context3D: Context3D) {
    this.__wProgram = strict(context3D, Context3D)!.__wctx3D.createProgram();
  }

  /** Takes both in bytecode. */
  upload(vertexProgram: ByteArray, fragmentProgram: ByteArray): void {
    // Both arguments are checked before the call, so a wrong fragment program does not leave the
    // vertex program loaded alone.
    this.__wProgram.uploadFromAGAL(strict(vertexProgram, ByteArray)!, strict(fragmentProgram, ByteArray)!);
  }

  dispose(): void {
    this.__wProgram.dispose();
  }

  /**
   * Writes straight into the table of the native program and replaces the entry of that sampler.
   * The index is not converted, so it has to be a whole number already.
   */
  public __setSamplerState(sampler: int, state: SamplerState): void {
    this.__wProgram.__samplerStates[sampler] = state;
  }

  /** @internal */
  __native(): WProgram3D {
    return this.__wProgram;
  }
}
