import type { SimpleButton } from '../../display/SimpleButton';
import type { MouseEvent } from '../../events/input/MouseEvent';
import { gameClass } from '../../kernel/class';
import { trace } from '../../kernel/log';
import { MovieClip } from '../../swf/instance/MovieClip';
import type { GameFramework } from '../framework/GameFramework';
import type { Any } from '../recordTypes';
import { Appearance } from './Appearance';

/** Who made the game. */
export class Credit extends MovieClip {
  static {
    gameClass(this, 'Game.Interface::Credit');
  }

  declare btn_close: SimpleButton;

  private readonly appearance = new Appearance<Credit>(this);

  init(mGF: Any<GameFramework>): void {
    this.appearance.begin(mGF, 'contMENU', { btn_close: this.closeClick });
    trace('init credit ... ok !');
  }

  destroy(): void {
    this.appearance.end();
    trace('destroy credit ... ok !');
  }

  private closeClick(event: MouseEvent): void {
    this.destroy();
  }
}
