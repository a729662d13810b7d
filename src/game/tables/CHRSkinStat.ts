import { gameClass } from '../../kernel/class';
import type { Text } from '../recordTypes';
import { items } from './items';
import { skins } from './skins';
import type { Voice } from './soundNames';
import { unchanged } from './unchanged';

/** One row of the table of looks. */
export class CHRSkinStat {
  static {
    gameClass(this, 'Game.System.StatDef::CHRSkinStat');
  }

  id: int = 0;
  name = '';
  desc = '';
  health: int = 0;
  power: int = 0;
  melee = 0;
  slash = 0;
  pierce = 0;
  fire = 0;
  ice = 0;
  thunder = 0;
  speed = 0;
  costMana: int = 0;
  costPrice: int = 0;
  soundVoice: Text<Voice | ''> = '';
  CLIP_FRAME_ID: int = 0;

  constructor(id: int = 1) {
    this.init(id);
  }

  init(id: int = 1) {
    this.id = this.CLIP_FRAME_ID = id;
    this.name = this.desc = this.soundVoice = '';
    Object.assign(this, unchanged, skins[id]);
  }

  /** Loads the look that an item is. */
  init2(item: int = 0) {
    const { kind, number } = items.get(item) ?? {};
    if (kind === 'look') this.init(number);
  }
}
