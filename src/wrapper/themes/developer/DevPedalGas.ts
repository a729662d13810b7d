import { ColorTransform } from '../../../core/geom/ColorTransform';
import { Bitmap } from '../../../display/Bitmap';
import type { DisplayObject } from '../../../display/DisplayObject';
import { Sprite } from '../../../display/Sprite';
import { as3 } from '../../../kernel/class';
import type { EventsInternal } from '../../events/EventsInternal';
import type { ControlModel } from '../../models/ControlModel';
import type { GUIModel } from '../../models/GUIModel';
import type { PedalModel } from '../../models/PedalModel';
import { DevBaseComponent } from './DevBaseComponent';

/** Beyond this angle the needle is red. */
const MAX_SPEED_ANGLE = 60;
const plain = new ColorTransform();
const red = new ColorTransform(1, 0, 0);

/** A pedal that shows the speed: with lights beside the game, with a needle over it. */
export class DevPedalGas extends DevBaseComponent {
  static {
    as3(this, 'com.quillfenlab.themes.developer::DevPedalGas');
  }

  declare protected readonly _controlModel: PedalModel;
  private readonly bg = this.__parts.get('bg')!.bitmap;
  private readonly indicator = this.__parts.get('btnArrow')!;
  /** Carries the needle, or the lights. */
  private readonly sprite: Sprite = new Sprite();
  /** From the lowest speed on. */
  private readonly lights: { readonly clip: DisplayObject; readonly bitmap: Bitmap }[] = [];

  constructor(controlModel: ControlModel, guiModel: GUIModel, withoutListeners: boolean = false) {
    super(controlModel, guiModel, ['bg', 'btnArrow'], withoutListeners);
    this._dictionary.singleButton = 'bg';
    this.addChild(this.sprite);
    this.sprite.addChild(this.indicator.bitmap);
    if (this.mode === 'transparent') return;
    const lit = this.indicator.clips[1] as unknown as Record<string, DisplayObject | undefined> | undefined;
    for (let clip; (clip = lit?.[`seg${this.lights.length + 1}`]);) {
      const bitmap = new Bitmap();
      this.lights.push({ clip, bitmap });
      this.sprite.addChild(bitmap);
    }
  }

  override update(): void {
    const { controlScale: scale } = this._controlModel;
    for (const { clip, bitmap } of this.lights) {
      bitmap.bitmapData?.dispose();
      const { picture, density } = this.__draw(clip);
      bitmap.bitmapData = picture;
      bitmap.smoothing = true;
      bitmap.scaleX = bitmap.scaleY = 1 / density;
      bitmap.x = clip.x * scale;
      bitmap.y = clip.y * scale;
    }
    super.update();
    this._onButtonStateChanges(null);
  }

  /** @internal */
  override _onButtonStateChanges(event: EventsInternal | null): void {
    super._onButtonStateChanges(event);
    const { controlScale: scale, viewAngle, viewAcceleration } = this._controlModel;
    const { sprite, bg, indicator, lights } = this;
    const clip = indicator.clips[0]!;
    const { y, width } = clip.getBounds(clip);
    if (this.mode === 'transparent') {
      const state = (event?.result as { state?: string } | undefined)?.state;
      if (state) this.__show('btnArrow', state === 'up' ? 'upState' : 'downState');
      sprite.x = bg.x + bg.width / 2;
      sprite.y = bg.y + bg.height / 2;
      sprite.rotation = viewAngle;
      indicator.bitmap.transform.colorTransform = viewAngle > MAX_SPEED_ANGLE ? red : plain;
    } else {
      sprite.x = clip.x * scale;
      sprite.y = clip.y * scale;
      lights.forEach(({ bitmap }, i) => (bitmap.visible = viewAcceleration > (i * 100) / (lights.length + 1)));
    }
    indicator.bitmap.x = (-width / 2) * scale;
    indicator.bitmap.y = y * scale;
  }
}
