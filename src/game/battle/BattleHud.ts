import type { MovieClip } from '../../display/MovieClip';
import type { SimpleButton } from '../../display/SimpleButton';

/** A text on the screen. */
export interface HudText {
  htmlText: string;
}

/** A button that sends a soldier or a spell, with its price. */
export interface CommandSlot extends MovieClip {
  manacost: HudText;
}

/** What a battle needs of the screen on which it is fought. */
export interface BattleHud {
  /** What wins the battle. */
  info: HudText;
  /** How many soldiers are out. */
  total: HudText;
  mana: MovieClip & { bar: MovieClip; value: HudText };
  /** What the soldiers carry lies on their buttons. */
  unit_cmd: MovieClip & Record<`unit_${1 | 2 | 3 | 4}`, CommandSlot> & Record<`weapon_${1 | 2 | 3 | 4}`, MovieClip>;
  spell_cmd: MovieClip & Record<`spell_${1 | 2 | 3 | 4 | 5 | 6 | 7}`, CommandSlot>;
  switch_cmd: SimpleButton;
  speedboost: MovieClip;
  scrollmap: MovieClip & { left_scroll: MovieClip; right_scroll: MovieClip };
  /** The field as a place to click on. */
  areaclick: MovieClip;
  /** The battle is over, and its outcome is in the progress record. */
  endBattle(): void;
}
