import { Sprite } from '../display/Sprite';
import { as3 } from '../kernel/class';
import { Dusk } from './demo/Dusk';

/** The document. Until the game has its movie, it shows a watchman on his round. */
export class Thornwatch extends Sprite {
  static {
    as3(this, 'Thornwatch');
  }

  constructor() {
    super();
    this.addChild(new Dusk());
  }
}
