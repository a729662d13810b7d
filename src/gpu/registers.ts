/** The constants of a shader stage, in registers of four 32-bit floats. */
export interface ConstantRegisters {
  /** Writes from a register on. */
  write(first: int, values: ArrayLike<number>, registers: int): void;
  /** What a uniform from that register on reads; undefined where nothing was written. */
  read(first: int, floats: int): Float32Array | undefined;
}

/** All registers in one array: uniforms and writes may overlap as they like. */
export class FlatRegisters implements ConstantRegisters {
  private readonly floats: Float32Array;

  constructor(registers: int) {
    this.floats = new Float32Array(4 * registers);
  }

  /** What would fall behind the last register is dropped. The last one written may get less than four numbers. */
  write(first: int, values: ArrayLike<number>, registers: int): void {
    const start = 4 * first;
    const count = Math.min(4 * registers, values.length, this.floats.length - start);
    for (let i = 0; i < count; i++) this.floats[start + i] = values[i]!;
  }

  read(first: int, floats: int): Float32Array {
    return this.floats.subarray(4 * first, 4 * first + floats);
  }
}

/**
 * The array of each write, under its first register. A uniform hands WebGL that array as it is, so it must be written by one
 * call, from its first register, with all its values.
 */
export class StoredRegisters implements ConstantRegisters {
  private readonly arrays: (Float32Array | undefined)[] = [];

  /** `pool`: arrays out of use, by length. */
  constructor(private readonly pool: Float32Array[][]) {}

  write(first: int, values: ArrayLike<number>): void {
    const { length } = values;
    let array = this.arrays[first];
    if (array?.length !== length) {
      if (array) (this.pool[array.length] ??= []).push(array);
      array = this.pool[length]?.pop() ?? new Float32Array(length);
      this.arrays[first] = array;
    }
    for (let i = 0; i < length; i++) array[i] = values[i]!;
  }

  read(first: int): Float32Array | undefined {
    return this.arrays[first];
  }
}
