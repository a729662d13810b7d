import { Rectangle } from '../core/geom/Rectangle';
import { as3 } from '../kernel/class';
import { Error } from '../kernel/errors';
import { strict } from '../kernel/types';
import { SoundTransform } from '../media/SoundTransform';
import { placeDocument } from '../movies/construction';
import type { Graphics } from '../render2d/vector/Graphics';
import { DisplayObjectContainer } from './DisplayObjectContainer';
import { startDrag, stopDrag, updateDrag } from './internal/dragging';
import { handOutGraphics } from './internal/handOutGraphics';
import { SpriteInternal } from './internal/SpriteInternal';

/** A container with a drawing of its own below its children. */
export class Sprite extends DisplayObjectContainer {
  static {
    as3(this, 'flash.display::Sprite', {
      fields: { _buttonMode: false, _useHandCursor: true, _soundTransform: null },
    });
  }

  declare readonly __internal: SpriteInternal;
  /** @internal */
  declare _buttonMode: boolean;
  /** @internal */
  declare _useHandCursor: boolean;
  /** @internal */
  declare _soundTransform: SoundTransform | null;

  constructor() {
    super();
    placeDocument(this);
  }

  override __createInternal(): SpriteInternal {
    return new SpriteInternal(this);
  }

  static override __internalKeys(names: string[]): string[] {
    super.__internalKeys(names).push('_buttonMode', '_useHandCursor', '_soundTransform');
    return names;
  }

  get graphics(): Graphics {
    return handOutGraphics(this.__internal);
  }

  /** Shows the hand cursor over the sprite. */
  get buttonMode(): boolean {
    return this._buttonMode;
  }
  set buttonMode(value: boolean) {
    this._buttonMode = !!value;
  }

  get useHandCursor(): boolean {
    return this._useHandCursor;
  }
  set useHandCursor(value: boolean) {
    this._useHandCursor = !!value;
  }

  /** A sprite with buttonMode can be reached by the tab key unless told otherwise. */
  override get tabEnabled(): boolean {
    return Object.prototype.hasOwnProperty.call(this, '__tabEnabled') ? this.__tabEnabled : this.buttonMode;
  }
  override set tabEnabled(value: boolean) {
    super.tabEnabled = value;
  }

  /** Another sprite whose shape takes the mouse for this one. */
  get hitArea(): Sprite | null {
    return this.__internal._hitArea;
  }
  set hitArea(value: Sprite | null) {
    this.__setHitArea(strict(value, Sprite));
  }

  /** Kept, but no sound reads it. */
  get soundTransform(): SoundTransform {
    return (this._soundTransform ??= new SoundTransform());
  }
  set soundTransform(value: SoundTransform) {
    const given = strict(value, SoundTransform);
    if (!given) Error.throwError(Error, 2007, 'sndTransform');
    this.soundTransform.__copyFrom(given!);
  }

  /** Nobody looks for it: `getObjectsUnderPoint` tells what lies there. */
  get dropTarget(): null {
    return null;
  }

  /** Lets the sprite follow the pointer until `stopDrag`, its origin within `bounds` (in the parent's space). */
  startDrag(lockCenter: boolean = false, bounds: Rectangle | null = null): void {
    startDrag(this, !!lockCenter, strict(bounds, Rectangle));
  }

  /** Ends the drag, whichever sprite it is. */
  stopDrag(): void {
    stopDrag();
  }

  startTouchDrag(touchPointID: int, lockCenter: boolean = false, bounds: Rectangle | null = null): void {
    strict(bounds, Rectangle);
  }

  stopTouchDrag(touchPointID: int): void {}

  /** @internal For the stage, after the pointer has moved. */
  static readonly __updateDragObject = updateDrag;

  /** @internal */
  __setHitArea(area: Sprite | null): void {
    this.__internal.__setHitArea(area);
  }

  /** @internal */
  __setHitAreaParent(owner: Sprite | null): void {
    this.__internal._hitAreaParent = owner;
  }

  override toString(): string {
    return '[object Sprite]';
  }
}
