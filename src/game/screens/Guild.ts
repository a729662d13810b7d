import type { MovieClip as PublicMovieClip } from '../../display/MovieClip';
import type { SimpleButton } from '../../display/SimpleButton';
import { MouseEvent } from '../../events/input/MouseEvent';
import { gameClass } from '../../kernel/class';
import { trace } from '../../kernel/log';
import { MovieClip } from '../../swf/instance/MovieClip';
import type { TextField } from '../../text/TextField';
import { draw } from '../chance';
import type { GameFramework } from '../framework/GameFramework';
import type { Any, Obj } from '../recordTypes';
import { Appearance } from './Appearance';
import { openScreen, type GameScreen } from './openScreen';
import { battles } from '../tables/battles';
import { twoDigits } from '../tables/items';
import { offers } from '../tables/offers';

interface QuestClip extends PublicMovieClip {
  /** Marks the one that is chosen. */
  select: PublicMovieClip;
  info: TextField;
}

interface BattleScreen extends GameScreen {
  startMissionInit(id: int, name: string, reward: int): void;
}

/** What the board says about a battle. */
function aimOf(id: int): string {
  if (id <= 12) return `Story Chapter ${twoDigits(id)}`;
  return battles[id]!.objective === 'time' ? 'Survive!' : 'Slay target enemy';
}

/** The board on which the next battle is chosen: the story's next mission, or one of four quests that are others at every visit. */
export class Guild extends MovieClip {
  static {
    gameClass(this, 'Game.Interface::Guild');
  }

  declare btn_close: SimpleButton;
  declare btn_go: SimpleButton;
  declare mission: QuestClip & { btn: SimpleButton };
  declare quest1: QuestClip;
  declare quest2: QuestClip;
  declare quest3: QuestClip;
  declare quest4: QuestClip;
  declare money: TextField;
  declare info: TextField;
  declare rank: PublicMovieClip;

  private mGF: Obj<GameFramework> = null!;
  /** 0 when the story is over. */
  private questMainID: int = 0;
  private questSlot1ID: int = 0;
  private questSlot2ID: int = 0;
  private questSlot3ID: int = 0;
  private questSlot4ID: int = 0;
  private questName: string = '';
  private questDesc: string = '';
  private questReward: int = 0;
  private questRank: int = 0;
  private readonly appearance = new Appearance<Guild>(this);

  init(mGF: Any<GameFramework>): void {
    this.mGF = mGF;
    this.appearance.begin(mGF, 'contMENU', {
      btn_close: this.closeClick,
      btn_go: this.goClick,
      quest1: this.questClick,
      quest2: this.questClick,
      quest3: this.questClick,
      quest4: this.questClick,
    });
    const { mission_stage } = mGF.datMgr;
    this.questMainID = mission_stage >= 1 && mission_stage <= 12 ? mission_stage : 0;
    this.generateRandomQuest();
    for (const { clip, id } of this.slots) {
      this.getQuestInfo(id);
      clip.info.htmlText = id ? this.questName : '------';
      clip.select.visible = false;
    }
    this.mission.btn.visible = this.questMainID > 0;
    this.appearance.on(this.mission.btn, MouseEvent.CLICK, this.missionClick);
    this.btn_go.visible = false;
    this.money.htmlText = this.info.htmlText = '-';
    this.rank.gotoAndStop(1);
    trace('init mission ... ok !');
  }

  destroy(): void {
    this.mGF.hostMgr.adRemove();
    this.appearance.end();
    this.mGF = null!;
    trace('destroy mission ... ok !');
  }

  generateRandomQuest(): void {
    const choices = offers[this.mGF.datMgr.mission_stage - 1] ?? offers[12]!;
    [this.questSlot1ID, this.questSlot2ID, this.questSlot3ID, this.questSlot4ID] = choices[Math.floor(draw() * 4)]!;
  }

  private get slots(): { clip: QuestClip; id: int }[] {
    return [
      { clip: this.mission, id: this.questMainID },
      { clip: this.quest1, id: this.questSlot1ID },
      { clip: this.quest2, id: this.questSlot2ID },
      { clip: this.quest3, id: this.questSlot3ID },
      { clip: this.quest4, id: this.questSlot4ID },
    ];
  }

  private getQuestInfo(id: int): void {
    const { name, reward, rank } = id ? battles[id]! : { name: '', reward: 0, rank: 0 };
    this.questName = name;
    this.questDesc = id ? aimOf(id) : '';
    this.questReward = reward;
    this.questRank = rank;
  }

  /** Chooses a slot: 0 is the story's, 1 to 4 are the quests'. */
  private getQuestClickInfo(slot: int): void {
    this.slots.forEach(({ clip, id }, i) => {
      clip.select.visible = i === slot;
      if (i === slot) this.getQuestInfo(id);
    });
    this.btn_go.visible = true;
    this.money.htmlText = `${this.questReward} gold`;
    this.info.htmlText = this.questDesc;
    this.rank.gotoAndStop(this.questRank + 1);
  }

  private missionClick(event: MouseEvent): void {
    this.getQuestClickInfo(0);
  }

  private questClick(event: MouseEvent): void {
    this.getQuestClickInfo(this.slots.findIndex(({ clip }) => clip === event.currentTarget));
  }

  private goClick(event: MouseEvent): void {
    const chosen = this.slots.find(({ clip }) => clip.select.visible);
    if (!chosen) return;
    openScreen<BattleScreen>('battle_mc', this.mGF).startMissionInit(chosen.id, this.questName, this.questReward);
    this.destroy();
  }

  private closeClick(event: MouseEvent): void {
    openScreen('worldmap_mc', this.mGF);
    this.destroy();
  }
}
