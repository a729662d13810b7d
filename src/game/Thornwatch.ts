import { Bitmap } from '../display/Bitmap';
import { Sprite } from '../display/Sprite';
import { MouseEvent } from '../events/MouseEvent';
import { as3, closure } from '../kernel/class';
import { BitmapData } from '../render2d/BitmapData';

/** The document. Until the game has its movie, it shows a card that a click turns over. */
export class Thornwatch extends Sprite {
  static {
    as3(this, 'Thornwatch');
  }

  private readonly sides = [0xffff3366, 0xff3366ff].map(color => new Bitmap(new BitmapData(200, 100, false, color)));
  private readonly card = new Sprite();

  constructor() {
    super();
    const { card } = this;
    card.x = card.y = 100;
    card.buttonMode = true;
    card.addChild(this.sides[0]!);
    card.addEventListener(MouseEvent.CLICK, closure(this, 'turnOver'));
    this.addChild(card);
  }

  turnOver(): void {
    const [shown, hidden] = this.sides;
    this.card.removeChild(shown!);
    this.card.addChild(hidden!);
    this.sides.reverse();
  }
}
