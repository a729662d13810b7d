import { MouseEvent } from '../events/input/MouseEvent';
import { DropShadowFilter } from '../filters/DropShadowFilter';
import { closure } from '../kernel/class';
import { MovieClip } from '../swf/instance/MovieClip';
import type { UIElementsEnum } from './host/constants';
import type { UI } from './host/UI';
import { symbolOf } from './libraries';

/** What a badge asks: the facade, or anything like it. */
export interface BadgeSDK {
  ui: Pick<UI, 'openElement' | 'isElementAvailable'> & Partial<Pick<UI, 'isElementInteractive'>>;
  UIElements: UIElementsEnum;
}

/** Distances from the edges of an area of 1024 × 768. */
export interface Margins {
  side: number;
  top: number;
  bottom: number;
}

/** Statics of both badges. */
export const sides = { TOP: 'top', BOTTOM: 'bottom', LEFT: 'left', RIGHT: 'right' } as const;

/** A button in the corner of a menu that leads out of the game. */
export abstract class Badge extends MovieClip {
  private readonly __scale: number;

  constructor(
    symbol: string,
    private readonly __margins: Margins,
    private readonly _baseX: int,
    private readonly _baseY: int,
    protected readonly _sdk: BadgeSDK | null,
    isLandscape: boolean,
  ) {
    super();
    this.constructFromTag(symbolOf('buttons', symbol));
    this.__scale = isLandscape ? _baseX / 1024 : _baseY / 768;
    this.scaleX = this.scaleY = this.__scale;
    this.filters = [new DropShadowFilter(5, 90, 0x000000, 0.3, 7, 7)];
  }

  protected listenToClicks(): void {
    this.addEventListener(MouseEvent.CLICK, closure(this, 'click'));
    this.buttonMode = true;
  }

  /** @internal */
  abstract click(event: unknown): void;

  /** Takes the badge to an edge; any other word leaves it where it is in that direction. */
  align(vertical: string, horizontal: string): this {
    const { __scale: scale, __margins: margins, width, height } = this;
    if (vertical === 'top') this.y = Math.trunc(height / 2 + margins.top * scale);
    if (vertical === 'bottom') this.y = Math.trunc(this._baseY - height / 2 - margins.bottom * scale);
    if (horizontal === 'left') this.x = Math.trunc(width / 2 + margins.side * scale);
    if (horizontal === 'right') this.x = Math.trunc(this._baseX - width / 2 - margins.side * scale);
    return this;
  }
}
