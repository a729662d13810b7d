/*
 * Keeps a job's shader, target and size so that they can be set and read back, while starting or
 * cancelling changes none of them.
 */
import { EventDispatcher } from '../../events/EventDispatcher';
import { addAccessors } from '../../kernel/accessors';
import { as3, type Accessor } from '../../kernel/class';
import { native, sends, version } from '../../kernel/metaTags';
import { strict } from '../../kernel/types';
import { Shader } from './Shader';

/** Exists for content that mentions it. It does no work. */
export class ShaderJob extends EventDispatcher {
  static {
    as3(this, 'flash.display::ShaderJob', {
      meta: [native('ShaderJobObject', 'ShaderJobClass'), version('10'), sends('complete', 'ShaderEvent')],
    });
    addAccessors(this);
  }

  private _shader: Shader | null;
  protected _target: any;
  protected _width: int;
  protected _height: int;
  /**
   * Nothing assigns this after construction, so `progress` reads 0 even after `start`.
   */
  private _progress: number = 0;

  constructor(shader: Shader | null = null, target: any = null, width: int = 0, height: int = 0) {
    super();
    this._shader = strict(shader, Shader);
    // Any falsy target, such as undefined, is kept as null.
    this._target = target || null;
    // Sizes become 32-bit integers: 12.7 is kept as 12, and NaN as 0.
    this._width = width | 0;
    this._height = height | 0;
  }

  /**
   * Returns at once whatever the argument says, and sends no event itself.
   */
  start(waitForCompletion: boolean = false): void {}

  cancel(): void {}

  get shader(): Shader | null {
    return this._shader;
  }
  set shader(value: Shader | null) {
    this._shader = strict(value, Shader);
  }

  declare target: Accessor<any>;
  declare width: Accessor<int>;
  declare height: Accessor<int>;

  get progress(): number {
    return this._progress;
  }
}
