import type { DisplayObject } from '../../display/DisplayObject';
import type { MovieClip } from '../../display/MovieClip';
import { Event } from '../../events/Event';
import { MouseEvent } from '../../events/input/MouseEvent';
import type { GameFramework } from '../framework/GameFramework';
import { listen, unlisten } from '../listen';
import { pointer } from '../pointer';
import type { BattleHud } from './BattleHud';
import type { Character } from './Character';

/** From how many pixels on a mouse drags. Before that it clicks. Fingers that slip more don't move at all until they mean it. */
const SLIP = 10;
/** What a field that was thrown keeps of its speed in each frame, and how fast a tap on a side throws it: by half a screen. */
const GLIDE = 0.86;
const PUSH = 50;
/** How fast the view runs after the fight. */
const FASTEST = 70;
/** So far from the sides of the screen the fight and its target are seen: others stand behind them. */
const MARGIN = 120;
/** For how many frames the view stays where a spell was cast, so that one sees it land. */
const REST = 30;
/** The same where the foremost soldier fell: others are often close behind, and a spell may be meant for that place. */
const MOURNING = 48;

/** For how many frames a mouse may cross a side of the picture, on its way to what lies beside that. If it stays, it scrolls. */
const CROSSING = 8;
/** So near to the window's edge a mouse has been pushed there. Where it lies beside the picture, it only covers nothing. */
const EDGE = 8;

/** For how many frames a blow that the player's hero took out of sight lights the lamp to him. */
const ALARM = 72;

const DARK = 1;
const LIT = 2;

/**
 * What fingers do to the view: they drag the field and throw it, or lie on a side; and where a mouse scrolls it. The view goes along
 * with the fight until the player moves it himself. From then on, while the fight is out of sight, a lamp at the side of the screen points
 * there; who taps it is taken along again. The same lamp leads to the player's hero when he is struck out of sight.
 */
export class FieldView {
  /** A spell is being aimed: touches of the dark sides are meant for the field, and it holds still under them. */
  private isAiming = false;
  /** The field belongs to the finger that came down on it, until that one leaves, whatever others do. */
  private isHeld = false;
  private finger: unknown = null;
  /** The side on which it came down. */
  private side: MovieClip | undefined;
  /** It meant the view, so it is no tap on the field. */
  private hasMoved = false;
  /** Where the finger came down, and where the field was then. */
  private startX = 0;
  private startView = 0;
  /** In pixels a frame; measured once a frame, so that a finger that rests before it lets go throws nothing. */
  private speed = 0;
  private lastView = 0;
  /** Beside the picture the mouse still means the side that it has passed: -1 is left, 1 right. */
  private beside: int = 0;
  private leaning: int = 0;
  /** A mouse that has pressed the lamp still rests there. It doesn't mean to scroll. */
  private isAtLamp = false;
  private isFollowing = true;
  /** Where the fight is, and for how long it may still be somewhere behind that. */
  private front = 0;
  private mourning: int = 0;
  /** What the player's hero had left in the last frame, and for how long he still calls. */
  private heroHealth = 0;
  private alarm: int = 0;
  private isHeroCalling = false;
  private rest: int = 0;
  /** Where the view is on its way to. */
  private goal: number | null = null;

  /** `letGo` is called when a pointer on a side means something else than to scroll that way. */
  constructor(
    private readonly mGF: GameFramework,
    private readonly ui: BattleHud,
    private readonly letGo: () => void,
  ) {
    for (const target of [ui.areaclick, ui.scrollmap]) listen(target, MouseEvent.MOUSE_DOWN, this, this['press']);
    listen(mGF.stageRoot.stage!, MouseEvent.MOUSE_MOVE, this, this['roam']);
    listen(mGF.stageRoot.stage!, Event.MOUSE_LEAVE, this, this['leave']);
    this.light(0);
  }

  destroy(): void {
    for (const target of [this.ui.areaclick, this.ui.scrollmap])
      unlisten(target, MouseEvent.MOUSE_DOWN, this, this['press']);
    unlisten(this.mGF.stageRoot.stage!, MouseEvent.MOUSE_MOVE, this, this['roam']);
    unlisten(this.mGF.stageRoot.stage!, Event.MOUSE_LEAVE, this, this['leave']);
    this.release();
  }

  /** The press that ends now was meant for the view. */
  get isViewTouched(): boolean {
    return this.hasMoved && this.finger === pointer.id;
  }

  /** The player moves the view in another way. */
  stop(): void {
    this.speed = 0;
    this.isFollowing = false;
    this.goal = null;
  }

  /** The player takes a spell in hand, or lets go of it. Who follows the fight goes on with that afterwards. */
  aim(isAiming: boolean): void {
    this.isAiming = isAiming;
    this.speed = 0;
    this.goal = null;
    if (!isAiming || !this.isHeld || this.hasMoved) return;
    // A thumb that lies there already isn't the one that casts.
    this.hasMoved = true;
    this.startView = this.mGF.contSCROLL.x;
  }

  /** Turns to a place on the field, and stays there. */
  lookAt(x: int): void {
    this.stop();
    this.turnTo(x);
  }

  private turnTo(x: number): void {
    this.goal = this.mGF.screenWidth / 2 - x;
  }

  private follow(): void {
    this.isFollowing = true;
    this.turnTo(frontOf(this.mGF));
  }

  /** To which side the view is scrolled: -1, 1, or 0 for none. `side` is that on which the mouse is. Asked once a frame. */
  lean(side: int): int {
    const { scrollmap, unit_cmd, spell_cmd } = this.ui;
    if (pointer.isFinger) {
      if (!this.isHeld || !this.side || this.hasMoved || this.isAiming) return 0;
      return this.side === scrollmap.left_scroll ? -1 : 1;
    }
    const isFree = scrollmap.visible && (unit_cmd.visible || spell_cmd.visible) && !this.isHeld;
    const meant = this.isAtLamp ? 0 : side || (isFree ? this.beside : 0);
    this.leaning = meant ? this.leaning + 1 : 0;
    return this.leaning > CROSSING ? meant : 0;
  }

  private roam(): void {
    const { stageRoot, screenWidth } = this.mGF;
    const { mouseX: x, mouseY: y } = stageRoot;
    const { mouseX: place, stageWidth } = stageRoot.stage!;
    const { scrollmap, unit_cmd } = this.ui;
    const { x: edge } = scrollmap.right_scroll;
    if (x > screenWidth - edge && x < edge) this.isAtLamp = false;
    const isLevel = y >= scrollmap.left_scroll.y && y < unit_cmd.y;
    this.beside = !isLevel ? 0 : x < 0 && place < EDGE ? -1 : x > screenWidth && place >= stageWidth - EDGE ? 1 : 0;
  }

  private leave(): void {
    this.beside = 0;
  }

  /** One frame. */
  update(): void {
    const { contSCROLL } = this.mGF;
    const front = this.watchFront();
    if (this.isAiming) this.rest = REST;
    else if (this.rest > 0) this.rest--;
    else if (this.isFollowing) this.turnTo(front);
    if (this.isHeld) this.speed = this.hasMoved ? contSCROLL.x - this.lastView : 0;
    else if (this.goal !== null) {
      const way = this.within(this.goal) - contSCROLL.x;
      const step = Math.abs(way) < 2 ? way : Math.min(Math.max(0.2 * way, -FASTEST), FASTEST);
      this.move(contSCROLL.x + step);
      if (!way && !this.isFollowing) this.goal = null;
    } else if (this.speed) {
      this.move(contSCROLL.x + this.speed);
      this.speed *= GLIDE;
      if (Math.abs(this.speed) < 1) this.speed = 0;
    }
    this.lastView = contSCROLL.x;
    this.isHeroCalling = this.isHeroStruck();
    this.light(this.isHeroCalling ? -1 : this.goal !== null ? 0 : this.sideOf(front));
  }

  /** Where the view must go to show the fight with what is around it: -1 is left, 1 right. */
  private sideOf(front: number): int {
    const { contSCROLL, screenWidth } = this.mGF;
    const seen = front + contSCROLL.x;
    if (seen < MARGIN && contSCROLL.x < this.within(0)) return -1;
    return seen > screenWidth - MARGIN && contSCROLL.x > this.within(-Infinity) ? 1 : 0;
  }

  /** Lately, and out of sight: he stands at the left end of the field. */
  private isHeroStruck(): boolean {
    const { contUNIT, contSCROLL } = this.mGF;
    for (let i = 0, { numChildren } = contUNIT; i < numChildren; i++) {
      const { type, health, x, chrClass } = contUNIT.getChildAt(i) as Character;
      if (type !== 'ally' || !chrClass.isHero) continue;
      if (health < this.heroHealth) this.alarm = ALARM;
      else if (this.alarm > 0) this.alarm--;
      this.heroHealth = health;
      return this.alarm > 0 && x + contSCROLL.x < 0;
    }
    return false;
  }

  /** Where the fight is. It only goes back when nobody has come forward for a while. */
  private watchFront(): number {
    const front = frontOf(this.mGF);
    if (front >= this.front) this.mourning = MOURNING;
    else if (this.mourning > 0) {
      this.mourning--;
      return this.front;
    }
    return (this.front = front);
  }

  /** The nearest place at which the field fills the screen. */
  private within(x: number): number {
    const { areaWidth, screenWidth } = this.mGF;
    return Math.min(Math.max(x, screenWidth - areaWidth), 0);
  }

  private move(x: number): void {
    this.mGF.contSCROLL.x = this.within(x);
  }

  /** Lights the lamp at the left (-1) or right side (1). */
  private light(side: int): void {
    const { left_scroll, right_scroll } = this.ui.scrollmap;
    show(left_scroll, side < 0 ? LIT : DARK);
    show(right_scroll, side > 0 ? LIT : DARK);
  }

  private press({ target }: MouseEvent): void {
    if (this.isHeld && this.finger !== pointer.id) return;
    const { stageRoot, contSCROLL } = this.mGF;
    const { left_scroll, right_scroll } = this.ui.scrollmap;
    this.isHeld = true;
    this.finger = pointer.id;
    this.side = [left_scroll, right_scroll].find(clip => clip.contains(target as DisplayObject));
    this.hasMoved = false;
    this.startX = stageRoot.mouseX;
    this.startView = this.lastView = contSCROLL.x;
    this.speed = 0;
    if (this.isAiming) this.letGo();
    listen(stageRoot.stage!, MouseEvent.MOUSE_MOVE, this, this['drag']);
    listen(stageRoot.stage!, MouseEvent.MOUSE_UP, this, this['lift']);
  }

  private drag(): void {
    if (this.finger !== pointer.id) return;
    const way = this.mGF.stageRoot.mouseX - this.startX;
    if (!this.hasMoved) {
      if (Math.abs(way) < SLIP) return;
      this.hasMoved = true;
      this.stop();
      this.letGo();
      // The field may have moved on under a finger on a side.
      this.startView = this.mGF.contSCROLL.x;
    }
    this.move(this.startView + way);
  }

  private lift({ target }: MouseEvent): void {
    if (this.finger !== pointer.id) return;
    const { side } = this;
    if (side?.contains(target as DisplayObject) && !this.hasMoved && pointer.isTap) {
      if (side.currentFrame === LIT) {
        this.letGo();
        this.hasMoved = this.isAtLamp = true;
        if (this.isHeroCalling) this.lookAt(0);
        else this.follow();
      } else if (!this.isAiming) {
        this.stop();
        this.speed = side === this.ui.scrollmap.left_scroll ? PUSH : -PUSH;
      }
    }
    this.release();
  }

  private release(): void {
    this.isHeld = false;
    const { stage } = this.mGF.stageRoot;
    if (!stage) return;
    unlisten(stage, MouseEvent.MOUSE_MOVE, this, this['drag']);
    unlisten(stage, MouseEvent.MOUSE_UP, this, this['lift']);
  }
}

function show(clip: MovieClip, frame: int): void {
  if (clip.currentFrame !== frame) clip.gotoAndStop(frame);
}

/**
 * The middle of the fight. That is where one of the player's has come nearest to the target or, without one, to the far end of the field. Where
 * both have room on the screen, both are shown.
 */
function frontOf({ contUNIT, areaWidth, screenWidth }: GameFramework): number {
  const { numChildren } = contUNIT;
  let target: number = areaWidth;
  let front = 0;
  for (let i = 0; i < numChildren; i++) {
    const { type, health, x, chrClass } = contUNIT.getChildAt(i) as Character;
    if (type === 'enemy' && chrClass.isBoss && health > 0) target = x;
  }
  for (let i = 0; i < numChildren; i++) {
    const { type, health, x } = contUNIT.getChildAt(i) as Character;
    if (type === 'ally' && health > 0 && Math.abs(target - x) < Math.abs(target - front)) front = x;
  }
  return Math.abs(target - front) < screenWidth - 2 * MARGIN ? (front + target) / 2 : front;
}
