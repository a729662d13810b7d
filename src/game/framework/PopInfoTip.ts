/* oxlint-disable no-unused-private-class-members -- declared for those who build on it */
import type { DisplayObject } from '../../display/DisplayObject';
import type { DisplayObjectContainer } from '../../display/DisplayObjectContainer';
import { gameClass } from '../../kernel/class';
import { MovieClip } from '../../swf/instance/MovieClip';
import type { Any } from '../recordTypes';
import type { GameFramework } from './GameFramework';

/** Tells about the item under the pointer. */
export class PopInfoTip extends MovieClip {
  static {
    gameClass(this, 'Game.Manager.Utility::PopInfoTip');
  }

  declare cost: any;
  declare info: any;
  declare title: any;
  private mGF: GameFramework | null = null;
  private dispCont: DisplayObjectContainer | null = null;
  private clipSource: DisplayObject | null = null;
  private delayPop: int = 0;
  private screenMinX: int = 0;
  private screenMaxX: int = 700;
  private screenMinY: int = 0;
  private screenMaxY: int = 525;
  private distanceClip: int = 10;
  private textTitle: string = '';
  private textCost: string = '';
  private textInfo: string = '';
  private doOut_: any = true;

  init(
    mGF: Any<GameFramework>,
    source: DisplayObject | null,
    delay: int = 0,
    title: string = '',
    cost: string = '',
    info: string = '',
    minX: int = 0,
    maxX: int = 700,
    minY: int = 0,
    maxY: int = 470,
    doOut: any = true,
  ): void {}
  setBorderLimit(minX: int = 0, maxX: int = 700, minY: int = 0, maxY: int = 525): void {}
  setTextValue(index: int = 0, text: string = ''): void {}
  destroy(): void {}
}
