import type { DisplayObject } from '../../display/DisplayObject';
import { Event } from '../../events/Event';
import { MouseEvent } from '../../events/input/MouseEvent';
import type { GameFramework } from '../framework/GameFramework';
import { listen, unlisten } from '../listen';
import { pointer } from '../pointer';
import type { BattleHud } from './BattleHud';
import { Camera } from './Camera';
import { Fight } from './Fight';

/** From how many pixels on a mouse drags. Before that it clicks. Fingers that slip more don't move at all until they mean it. */
const SLIP = 10;
/** For how many frames the view stays where a spell was cast, so that one sees it land. */
const REST = 30;

/** For how many frames a mouse may cross a side of the picture, on its way to what lies beside that. If it stays, it scrolls. */
const CROSSING = 8;
/** So near to the window's edge a mouse has been pushed there. Where it lies beside the picture, it only covers nothing. */
const EDGE = 8;

const DARK = 1;
const LIT = 2;

/** A finger on the field, or the mouse, until it leaves. */
interface Press {
  /** It begins as a tap. It only rests from when another press begins, and drags from when it has moved far enough. */
  kind: 'tap' | 'rest' | 'drag';
  /** Where it has been last. */
  x: number;
}

/**
 * What the player does to the view: he drags the field and throws it, or stays at a side to scroll. The view goes along with the fight until he
 * moves it himself. From then on, while the fight is out of sight, a lamp at the side of the screen points there; who taps it is taken along
 * again. The same lamp leads to the player's hero when he is struck out of sight.
 */
export class FieldView {
  /** The press that has just ended was meant for the view. */
  isViewTouched = false;
  private readonly camera: Camera;
  private readonly fight: Fight;
  /** By their pointers. */
  private readonly presses = new Map<unknown, Press>();
  private isFollowing = true;
  /** A spell is being aimed: touches of the dark sides are meant for the field, and it holds still under them. */
  private isAiming = false;
  private rest: int = 0;
  /** The side with the lamp that is lit: -1 is left, 1 right, 0 none. */
  private lamp?: int;
  /** Beside the picture the mouse still means the side that it has passed. */
  private beside: int = 0;
  /** For how many frames a pointer has been at a side. Where it has done something else, it must come back to scroll. */
  private leaning = 0;

  constructor(
    private readonly mGF: GameFramework,
    private readonly ui: BattleHud,
  ) {
    this.camera = new Camera(mGF);
    this.fight = new Fight(mGF);
    this.listenToPointers(listen);
    this.light(0);
  }

  destroy(): void {
    this.listenToPointers(unlisten);
  }

  private listenToPointers(change: typeof listen): void {
    const stage = this.mGF.stageRoot.stage!;
    change(this.ui.areaclick, MouseEvent.MOUSE_DOWN, this, this.press);
    change(this.ui.scrollmap, MouseEvent.MOUSE_DOWN, this, this.press);
    change(stage, MouseEvent.MOUSE_MOVE, this, this.drag);
    change(stage, MouseEvent.MOUSE_UP, this, this.lift);
    change(stage, MouseEvent.MOUSE_MOVE, this, this.roam);
    change(stage, Event.MOUSE_LEAVE, this, this.roam);
  }

  /** From now on the player moves the view himself. */
  stop(): void {
    this.isFollowing = false;
    this.camera.stop();
  }

  /** Moves the field to the right. */
  scroll(way: number): void {
    this.stop();
    this.camera.move(way);
  }

  /** Turns to a place on the field, and stays there. */
  lookAt(x: int): void {
    this.stop();
    this.camera.goal = x;
  }

  /** The player takes a spell in hand, or lets go of it. Who follows the fight goes on with that afterwards. */
  aim(isAiming: boolean): void {
    this.isAiming = isAiming;
    this.camera.stop();
    this.letRest();
  }

  private roam({ type }: Event): void {
    const { stageRoot, screenWidth } = this.mGF;
    const { mouseX: x, mouseY: y } = stageRoot;
    const { mouseX: place, stageWidth } = stageRoot.stage!;
    const { scrollmap, unit_cmd } = this.ui;
    const isLevel = type === MouseEvent.MOUSE_MOVE && y >= scrollmap.left_scroll.y && y < unit_cmd.y;
    this.beside = !isLevel ? 0 : x < 0 && place < EDGE ? -1 : x > screenWidth && place >= stageWidth - EDGE ? 1 : 0;
  }

  /** To which side the view is scrolled. `side` is that on which a pointer is. Asked once a frame. */
  lean(side: int): int {
    // It has slipped there from a button.
    if (pointer.isFinger && !this.presses.size) return 0;
    const { scrollmap, unit_cmd, spell_cmd } = this.ui;
    const isFree = !pointer.isFinger && scrollmap.visible && (unit_cmd.visible || spell_cmd.visible);
    const meant = side || (isFree ? this.beside : 0);
    this.leaning = meant ? this.leaning + 1 : 0;
    return this.leaning > CROSSING ? meant : 0;
  }

  /** One frame. */
  update(): void {
    const { camera, fight } = this;
    fight.update();
    if (this.isAiming) this.rest = REST;
    else if (this.rest > 0) this.rest--;
    else if (this.isFollowing) camera.goal = fight.x;
    let isHeld = false;
    for (const { kind } of this.presses.values()) isHeld ||= kind === 'drag';
    camera.update(isHeld);
    this.light(fight.isHeroCalling ? -1 : this.isFollowing ? 0 : camera.sideOf(fight.x));
  }

  private light(side: int): void {
    if (side === this.lamp) return;
    const { left_scroll, right_scroll } = this.ui.scrollmap;
    this.lamp = side;
    left_scroll.gotoAndStop(side < 0 ? LIT : DARK);
    right_scroll.gotoAndStop(side > 0 ? LIT : DARK);
  }

  private sideAt({ target }: MouseEvent): int {
    const { left_scroll, right_scroll } = this.ui.scrollmap;
    return left_scroll.contains(target as DisplayObject) ? -1 : right_scroll.contains(target as DisplayObject) ? 1 : 0;
  }

  private letRest(): void {
    for (const press of this.presses.values()) press.kind = 'rest';
    this.leaning = -Infinity;
  }

  private press(event: MouseEvent): void {
    this.letRest();
    const isAtSide = this.sideAt(event) !== 0;
    // The first tap was for the lamp, which has gone out.
    const isRepeated = isAtSide && this.isFollowing && pointer.isSecondTap;
    this.presses.set(pointer.id, { kind: isRepeated ? 'rest' : 'tap', x: this.mGF.stageRoot.mouseX });
    this.camera.stop();
    if (isAtSide && !isRepeated && !this.isAiming) this.leaning = CROSSING;
  }

  private drag(): void {
    const press = this.presses.get(pointer.id);
    if (!press) return;
    const { mouseX: x } = this.mGF.stageRoot;
    const way = x - press.x;
    if (press.kind === 'drag') this.camera.move(way);
    else if (Math.abs(way) < SLIP) return;
    else {
      // So far it has only told that it is no tap. The field doesn't jump after it, but flies as far when it is thrown.
      this.stop();
      this.camera.lastX -= way;
    }
    press.kind = 'drag';
    press.x = x;
    this.leaning = -Infinity;
  }

  private lift(event: MouseEvent): void {
    const press = this.presses.get(pointer.id);
    if (!press) return;
    this.presses.delete(pointer.id);
    const side = press.kind === 'tap' && pointer.isTap ? this.sideAt(event) : 0;
    const isLamp = side !== 0 && side === this.lamp;
    this.isViewTouched = press.kind !== 'tap' || isLamp;
    if (!side || (this.isAiming && !isLamp)) return;
    const isHero = this.fight.isHeroCalling;
    this.lookAt(!isLamp ? press.x - this.mGF.contSCROLL.x : isHero ? 0 : this.fight.x);
    this.isFollowing = isLamp && !isHero;
    this.leaning = isLamp ? -Infinity : 0;
  }
}
