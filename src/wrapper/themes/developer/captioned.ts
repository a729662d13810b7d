/** Buttons with the name of their key on them. */
import type { DisplayObject } from '../../../display/DisplayObject';
import { GlowFilter } from '../../../filters/GlowFilter';
import { as3, closure } from '../../../kernel/class';
import type { MovieClip } from '../../../swf/instance/MovieClip';
import type { TextField } from '../../../text/TextField';
import { EventsInternal } from '../../events/EventsInternal';
import type { ControlModel } from '../../models/ControlModel';
import type { GUIModel } from '../../models/GUIModel';
import { Utils } from '../../utils/Utils';
import { DevBaseComponent } from './DevBaseComponent';

/** The colour of the n-th button: a theme's list is used in turn. */
const colorOf = (colors: readonly unknown[], n: int): uint => Number(colors[n % colors.length]) >>> 0;

/** What a caption's clip holds, in a state of the button. */
interface CaptionClip extends MovieClip {
  TF?: TextField;
}

abstract class Captioned extends DevBaseComponent {
  private readonly textColored: boolean;
  private readonly textCurrentColor: uint = 0;

  /** `number` tells how many buttons of the class there were before this one. */
  constructor(controlModel: ControlModel, guiModel: GUIModel, number: int) {
    super(controlModel, guiModel);
    const { textColors, textGlowColors } = guiModel;
    this.textColored = !!textColors?.length && !!textGlowColors?.length;
    if (this.textColored) {
      this.textCurrentColor = colorOf(textColors!, number);
      for (const caption of this.__captions()) this.__glow(caption, colorOf(textGlowColors!, number));
    }
    controlModel.addEventListener(EventsInternal.CONTROL_BUTTON_KEY_CHANGE, closure(this, '_onButtonKeyChanges'));
    this._onButtonKeyChanges();
  }

  private __captions(): CaptionClip[] {
    const clips = [...this.__parts.values()].flatMap(({ clips: states }) => states) as {
      btn?: { mcTF?: CaptionClip };
    }[];
    return clips.flatMap(({ btn }) => btn?.mcTF ?? []);
  }

  private __glow(caption: DisplayObject, color: uint): void {
    const [first] = caption.filters;
    if (!(first instanceof GlowFilter)) return;
    first.color = color;
    caption.filters = [first];
  }

  /** @internal */
  _onButtonKeyChanges(): void {
    const label = Utils.codeToStr(this._controlModel.keyCode);
    let isChanged = false;
    for (const caption of this.__captions()) {
      // The frames have fields for one letter, two and so on.
      caption.gotoAndStop(Math.min(label.length, caption.totalFrames));
      const field = caption.TF;
      if (!field || field.text === label) continue;
      const format = field.getTextFormat();
      if (this.textColored) format.color = this.textCurrentColor;
      field.text = label;
      field.setTextFormat(format);
      isChanged = true;
    }
    if (isChanged) this.update();
  }
}

export class DevButton extends Captioned {
  static {
    as3(this, 'com.quillfenlab.themes.developer::DevButton');
  }

  private static _controlNum: int = 0;

  constructor(controlModel: ControlModel, guiModel: GUIModel) {
    super(controlModel, guiModel, DevButton._controlNum++);
  }
}

export class DevCheckBox extends Captioned {
  static {
    as3(this, 'com.quillfenlab.themes.developer::DevCheckBox');
  }

  private static _controlNum: int = 0;

  constructor(controlModel: ControlModel, guiModel: GUIModel) {
    super(controlModel, guiModel, DevCheckBox._controlNum++);
  }
}
