import { gameClass } from '../../kernel/class';
import type { Any, Text } from '../recordTypes';
import { create } from '../symbols/create';
import type { BGM } from './BGM';
import type { DataManager } from './DataManager';
import type { SE } from './SE';
import { soundSymbols, type SoundName } from '../tables/soundNames';

/** Volumes are set in steps: step → volume. */
const volumes = [0, 0.2, 0.4, 0.6, 0.8, 1];

type Music = 'cover' | 'world' | 'victory' | 'defeat' | `battle_${'normal' | 'defend' | 'boss'}`;

/** Plays the music, one piece at a time, and sound effects by their names; keeps the player's two volumes. */
export class SoundManager {
  static {
    gameClass(this, 'Game.Manager::SoundManager');
  }

  private datMgr: DataManager;
  private sndBgm: BGM | null = null;
  private bgmName: Music | null = null;
  /** What was asked for last, while it is on its way. */
  private nextBgm: BGM | null = null;

  constructor(datMgr: Any<DataManager>) {
    this.datMgr = datMgr;
  }

  /** From 0 to 5; what is neither is silent. */
  setBgmVolume(step: int): void {
    this.datMgr.bgm_volume = volumes[step | 0] ?? 0;
    this.__applyVolume();
  }

  /** @internal Music that plays goes on as loudly as the record says by now. */
  __applyVolume(): void {
    this.sndBgm?.setVolume(this.datMgr.bgm_volume);
  }

  /** Counts for the effects that begin from now on. */
  setSeVolume(step: int): void {
    this.datMgr.se_volume = volumes[step | 0] ?? 0;
  }

  getBgmVolume(): int {
    return Math.max(volumes.indexOf(this.datMgr.bgm_volume), 0);
  }

  getSeVolume(): int {
    return Math.max(volumes.indexOf(this.datMgr.se_volume), 0);
  }

  playBgmCover(): void {
    this.play('cover');
  }

  playBgmWorld(): void {
    this.play('world');
  }

  playBgmWin(): void {
    this.play('victory', false);
  }

  playBgmLose(): void {
    this.play('defeat', false);
  }

  playBgmBattleNormal(): void {
    this.play('battle_normal');
  }

  playBgmBattleDefend(): void {
    this.play('battle_defend');
  }

  playBgmBattleBoss(): void {
    this.play('battle_boss');
  }

  /** What plays goes on until the next piece is there, and also when it is asked for again. */
  private play(name: Music, loops = true): void {
    this.nextBgm?.__dismiss();
    this.nextBgm = null;
    if (loops && name === this.bgmName && this.sndBgm!.__isPlaying) return;
    const next = (this.nextBgm = create<BGM>(`bgm_${name}`));
    next.__whenThere(() => {
      const isDamaged = !next._buffer;
      if (next !== this.nextBgm || (isDamaged && this.sndBgm?.__isPlaying)) return;
      this.nextBgm = null;
      this.sndBgm?.__dismiss();
      this.sndBgm = next;
      this.bgmName = name;
      if (loops) next.playSoundLoop();
      else next.playSound();
      next.setVolume(this.datMgr.bgm_volume);
    });
  }

  /** `factor` is a share of the player's volume. A name that is not known plays nothing. */
  playSoundEffect(name: Text<SoundName | ''> = '', factor: number = 1): void {
    const symbol = soundSymbols.get(name);
    if (symbol) create<SE>(symbol).playSound(this.datMgr.se_volume * factor);
  }
}
