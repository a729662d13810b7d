import { as3 } from '../../kernel/class';
import { native, version } from '../../kernel/metaTags';
import { as, strict } from '../../kernel/types';

/** A number, or a few, that a kernel is told from outside. What it says of their range is in `minValue`, `maxValue` and `defValue`. */
export class ShaderParameter {
  static {
    as3(this, 'flash.display::ShaderParameter', {
      final: true,
      dynamic: true,
      meta: [native('ShaderParameterObject', 'ShaderParameterClass'), version('10')],
    });
  }

  private _name: string | null;
  private _value: any[];
  private _type: string | null;
  private _index: int;
  private _registerIndex: int = 0;

  constructor(
    name: string,
    type: string,
    minValue: any[] | null,
    maxValue: any[] | null,
    defValue: any[] | null,
    index: int,
  ) {
    this._name = as(name, String);
    this._type = as(type, String);
    this._index = index | 0;
    const lists = Object.entries({ minValue, maxValue, defValue });
    for (const [member, list] of lists) if (strict(list, Array)) (this as any)[member] = list;
    this._value = defValue ? [...defValue] : [];
  }

  get value(): any[] {
    return this._value;
  }
  set value(list: any[]) {
    this._value = strict(list, Array)!;
  }

  /** The word that the kernel uses. */
  get type(): string | null {
    return this._type;
  }

  get index(): int {
    return this._index;
  }

  /** @internal */
  get __name(): string | null {
    return this._name;
  }

  /** @internal The constant register of the filter's program. */
  get __registerIndex(): int {
    return this._registerIndex;
  }
  set __registerIndex(value: int) {
    this._registerIndex = value | 0;
  }
}
