import { EventDispatcher } from '../../events/EventDispatcher';
import { as3, type Class } from '../../kernel/class';
import type { MovieClip } from '../../swf/instance/MovieClip';

/** How a theme draws the controls of one type. */
export class GUIModel extends EventDispatcher {
  static {
    as3(this, 'com.quillfenlab.models::GUIModel');
  }

  /** The theme's name for the type: "ArrowsModel". */
  type: string;
  /** The size at scale 1. */
  minAreaWidth: number = 100;
  minAreaHeight: number = 100;
  angle: number = 0;
  /** Captions take these in turn. */
  textColors: unknown[] | null = null;
  textGlowColors: unknown[] | null = null;
  /** The buttons inside; null where there is only one. */
  buttonList: string[] | null = null;
  /** The symbol. One with "Transparent" in its name is for controls that lie over the game. */
  graphicClass: Class<MovieClip> | null = null;

  constructor(type: string) {
    super();
    this.type = type;
  }

  /** @internal */
  get __isTransparent(): boolean {
    return String(this.graphicClass).includes('Transparent');
  }
}
