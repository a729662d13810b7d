/*
 * Describes one input that a kernel's text declares, together with the picture and size that
 * content gives it. ShaderData makes these in the order of declaration, and sets the texture unit
 * when it writes the filter's program.
 */
import { addAccessors } from '../../kernel/accessors';
import { as3, type Accessor } from '../../kernel/class';
import { native, version } from '../../kernel/metaTags';
import { as } from '../../kernel/types';

/** A picture that a kernel reads. The first one is what the filter is applied to. */
export class ShaderInput {
  static {
    as3(this, 'flash.display::ShaderInput', {
      final: true,
      dynamic: true,
      meta: [native('ShaderInputObject', 'ShaderInputClass'), version('10')],
    });
    addAccessors(this);
  }

  private _name: string | null;
  protected _input: any = null;
  protected _width: int = 0;
  protected _height: int = 0;
  private _channels: int;
  private _index: int;
  /**
   * Stays 0 until the filter's program is written, and then equals the input's index.
   */
  private _registerIndex: int = 0;

  constructor(name: string, channels: int, index: int) {
    this._name = as(name, String);
    // ShaderData passes 4 whatever type the text declares, so an `image3` also reports 4 channels.
    this._channels = channels | 0;
    this._index = index | 0;
  }

  /**
   * `declare` emits no field. A real one would be an own property and hide an accessor of that
   * name on the prototype.
   */
  declare input: Accessor<any>;
  declare width: Accessor<int>;
  declare height: Accessor<int>;

  get channels(): int {
    return this._channels;
  }

  get index(): int {
    return this._index;
  }

  /** @internal */
  get __name(): string | null {
    return this._name;
  }

  /** @internal The texture unit of the filter's program. */
  get __registerIndex(): int {
    return this._registerIndex;
  }
  set __registerIndex(value: int) {
    this._registerIndex = value | 0;
  }
}
