import { Matrix } from '../../../core/geom/Matrix';
import { Bitmap } from '../../../display/Bitmap';
import type { DisplayObject } from '../../../display/DisplayObject';
import { Sprite as PlainSprite } from '../../../display/Sprite';
import { as3, closure, dotted, registrationOf } from '../../../kernel/class';
import { valuesOf } from '../../../kernel/iteration';
import { scheduler } from '../../../kernel/scheduler';
import { BitmapData } from '../../../render2d/bitmap/BitmapData';
import type { MovieClip } from '../../../swf/instance/MovieClip';
import { Sprite } from '../../../swf/instance/Sprite';
import { Capabilities } from '../../../system/Capabilities';
import { ButtonsType } from '../../controls/base/constants';
import { EventsInternal } from '../../events/EventsInternal';
import { symbolOf } from '../../libraries';
import type { ControlModel } from '../../models/ControlModel';
import type { GUIModel } from '../../models/GUIModel';
import { BitmapDataInfo } from './BitmapDataInfo';
import { drawOnce } from './drawOnce';

/** The frames of a control's symbol, in their order. */
const states = ['upState', 'downState', 'disableState'] as const;
export type State = (typeof states)[number];

/** What a control is made of: a clip for each state, which is drawn into a picture, and the bitmap that shows one of these. */
export interface Part {
  readonly clips: readonly MovieClip[];
  readonly bitmap: Bitmap;
  pictures: readonly BitmapDataInfo[];
  state: State;
  /** Shows it released after a while; 0 for none. */
  timer: uint;
}

/** Milliseconds for which a tap is seen. */
const INTERVAL = 150;

const makeContainer = (): PlainSprite => new PlainSprite();

/**
 * Shows a control. Its artwork is drawn into pictures when the layout changes; touches only choose among these.
 */
export class BaseComponent extends Sprite {
  static {
    as3(this, 'com.quillfenlab.ui.base::BaseComponent', {
      lazy: { sHelperContainer: makeContainer, sHelperHitZone: () => new BitmapData(1, 1, true, 0x33ff0000) },
    });
  }

  static readonly UP_STATE: string = 'upState';
  static readonly DOWN_STATE: string = 'downState';
  static readonly DISABLE_STATE: string = 'disableState';
  static readonly CURRENT_STATE: string = 'currentState';

  /** Where clips are put to be drawn. */
  declare protected static readonly sHelperContainer: PlainSprite;
  declare protected static readonly sHelperHitZone: BitmapData;

  protected readonly _controlModel: ControlModel;
  protected readonly _guiModel: GUIModel;
  protected readonly __parts = new Map<string, Part>();
  /** The parts of buttons whose names differ from theirs. */
  protected readonly _dictionary: Record<string, string> = {};
  private readonly _hitZoneModel: Bitmap | null = null;
  private _hitAreaSprite: PlainSprite | null = null;

  /** `names` are those of the symbol's children that are drawn apart. Without listeners, an owner hands on what happens. */
  constructor(
    controlModel: ControlModel,
    guiModel: GUIModel,
    names: readonly string[] | null = null,
    withoutListeners: boolean = false,
  ) {
    super();
    this.constructFromTag(symbolOf('gamepad', dotted(registrationOf(new.target)!.name)));
    this._controlModel = controlModel;
    this._guiModel = guiModel;
    const { graphicClass } = guiModel;
    if (!graphicClass) return;
    const Artwork = graphicClass as new () => MovieClip;
    const isWhole = !names || names.length === 1;
    const clipOf = (name: string): MovieClip => {
      const artwork = new Artwork();
      artwork.stop();
      return isWhole ? artwork : (artwork as unknown as Record<string, MovieClip>)[name]!;
    };
    for (const name of names ?? [ButtonsType.SINGLE_BUTTON]) {
      const count = Math.min(states.length, clipOf(name).totalFrames);
      const clips = states.slice(0, count).map((_, i) => {
        const clip = clipOf(name);
        clip.gotoAndStop(i + 1);
        return clip;
      });
      const bitmap = new Bitmap(null, 'auto', true);
      this.__parts.set(name, { clips, bitmap, pictures: [], state: 'upState', timer: 0 });
      this.addChild(bitmap);
    }
    this.mouseEnabled = this.mouseChildren = false;
    this._hitZoneModel = new Bitmap(BaseComponent.sHelperHitZone);
    this._hitZoneModel.alpha = 0;
    this.addChildAt(this._hitZoneModel, 0);
    if (withoutListeners) return;
    controlModel.addEventListener(EventsInternal.CONTROL_STATE_CHANGE, closure(this, '_onStateChanged'));
    controlModel.addEventListener(EventsInternal.CONTROL_UPDATE, closure(this, '_onButtonStateChanges'));
  }

  /** Lies over the control's touch area, where nothing else would take the finger from the game. */
  set hitAreaSprite(value: PlainSprite | null) {
    this._hitAreaSprite = value ?? this._hitAreaSprite;
  }

  /** After a layout: takes the control's place and draws everything anew. */
  update(): void {
    const { controlBounds, controlHitArea: area } = this._controlModel;
    this.x = controlBounds.x;
    this.y = controlBounds.y;
    if (this._hitAreaSprite) {
      const { x, y, width, height } = area;
      Object.assign(this._hitAreaSprite, { x, y, width, height });
    }
    for (const [name, part] of this.__parts) {
      for (const { bitmapData } of part.pictures) bitmapData.dispose();
      part.pictures = part.clips.map(clip => this.configurateBTM(clip));
      this.upadteButtonWithCords(name, part.bitmap);
    }
    if (!this._hitZoneModel) return;
    this._hitZoneModel.width = area.width;
    this._hitZoneModel.height = area.height;
  }

  /** @internal */
  _onStateChanged(event: EventsInternal | null): void {
    this.__showEnabled(this._controlModel.enabled);
    this.changeHitAreaState();
    this._onButtonStateChanges(null);
  }

  protected __showEnabled(isEnabled: boolean): void {
    for (const name of this.__parts.keys()) this.__show(name, isEnabled ? 'upState' : 'disableState', isEnabled);
  }

  /** @internal */
  _onButtonStateChanges(event: EventsInternal | null): void {
    const { type, state } = (event?.result ?? {}) as { type?: string; state?: string };
    const part = this.__parts.get(this._dictionary[type!] ?? type!);
    if (!part) return;
    if (state === 'down') this._onChangeButtonStateDown(type!, part);
    else if (state === 'up') this._onChangeButtonStateUP(type!, part);
  }

  private _onChangeButtonStateDown(type: string, part: Part): void {
    scheduler.clearTimeout(part.timer);
    part.timer = 0;
    if (this._controlModel.visible) this.__show(this._dictionary[type] ?? type, 'downState');
  }

  private _onChangeButtonStateUP(type: string, part: Part): void {
    // A control may say more than once that it is up, as while its needle moves.
    part.timer ||= scheduler.setTimeout(() => {
      part.timer = 0;
      if (this._controlModel.visible) this.__show(this._dictionary[type] ?? type, 'upState');
    }, INTERVAL);
  }

  /** Shows the part in the state, if there is a picture for it. */
  protected __show(name: string, state: State, force: boolean = false): void {
    this.applyBitmapDataInfo(this.__parts.get(name)!.bitmap, this.getBitmapDataForState(name, state, force));
  }

  /** Only `force` takes a part out of the disabled state. Null where the artwork has no picture for the state. */
  protected getBitmapDataForState(name: string, state: State, force: boolean = false): BitmapDataInfo | null {
    const part = this.__parts.get(name)!;
    if (!part.pictures.length) return null;
    if (force || part.state !== 'disableState') part.state = state;
    return part.pictures[states.indexOf(part.state)] ?? null;
  }

  /** How many values an object holds. */
  numProperties(object: object): uint {
    return valuesOf(object).length;
  }

  protected upadteButtonWithCords(name: string, bitmap: Bitmap): void {
    const { state, pictures } = this.__parts.get(name)!;
    this.applyBitmapDataInfo(bitmap, this.getBitmapDataForState(name, state) ?? pictures[0]!);
  }

  protected applyBitmapDataInfo(bitmap: Bitmap, info: BitmapDataInfo | null): void {
    if (!info) return;
    bitmap.bitmapData = info.bitmapData;
    bitmap.transform.matrix = info.matrix;
  }

  protected changeHitAreaState(): void {
    const { visible, enabled } = this._controlModel;
    if (this._hitAreaSprite) this._hitAreaSprite.mouseEnabled = visible && enabled;
  }

  private configurateBTM(clip: DisplayObject): BitmapDataInfo {
    const { controlScale } = this._controlModel;
    const { picture, density, left, top } = this.__draw(clip);
    // Several parts stand where the symbol has them; a single one lies as it was drawn.
    const isWhole = this.__parts.size === 1;
    const x = isWhole ? left : clip.x * controlScale;
    const y = isWhole ? top : clip.y * controlScale;
    return new BitmapDataInfo(picture, new Matrix(1 / density, 0, 0, 1 / density, x, y));
  }

  /** A picture of the clip in the control's size, as sharp as the screen, and where its corner lies. */
  protected __draw(clip: DisplayObject): { picture: BitmapData; density: number; left: number; top: number } {
    const { sHelperContainer: container } = BaseComponent;
    const { scaleX, scaleY } = clip;
    const density = Capabilities.pixelAspectRatio;
    const scale = this._controlModel.controlScale * density;
    container.addChild(clip);
    clip.scaleX = scaleX * scale;
    clip.scaleY = scaleY * scale;
    const { x, y, width, height } = clip.getBounds(container);
    const picture = new BitmapData(width + 1, height + 1, true, 0);
    drawOnce(picture, container, new Matrix(1, 0, 0, 1, -x, -y));
    clip.scaleX = scaleX;
    clip.scaleY = scaleY;
    container.removeChild(clip);
    return { picture, density, left: clip.x + (x - clip.x) / density, top: clip.y + (y - clip.y) / density };
  }
}
