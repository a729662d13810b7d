import type { DisplayObject } from '../../display/DisplayObject';
import type { Sprite } from '../../display/Sprite';
import type { Stage } from '../../display/Stage';
import { MouseEvent } from '../../events/input/MouseEvent';
import { gameClass } from '../../kernel/class';
import { trace } from '../../kernel/log';
import { draw } from '../chance';
import { Gamepad } from '../framework/Gamepad';
import type { GameFramework } from '../framework/GameFramework';
import { listen, unlisten } from '../listen';
import type { Any, Obj } from '../recordTypes';
import { create } from '../symbols/create';
import { battleKeys } from './battleKeys';
import type { BattleSystem } from './BattleSystem';
import { FieldView } from './FieldView';
import { backdropOf, lands, themes } from '../tables/lands';
import type { Particle } from './weather/particles';

/** The longest battlefield. */
const LENGTH = 3000;
/** How high the ground is where no land says so. */
const FLAT = 380;
/** How far beyond the furthest ally one can see. */
const SIGHT = 900;

const SNOW = 1;
const RAIN = 2;
const DROPS = 200;

/** Neighbours ask for it. Beside the class, whose members are those that the game declares. */
const views = new WeakMap<BackgroundMgr, FieldView>();
export const viewOf = (background: BackgroundMgr): FieldView => views.get(background)!;

/** The battlefield: its land and how high it is, the fog, the weather, and the part that is in view. */
export class BackgroundMgr {
  static {
    gameClass(this, 'Game.System.Background::BackgroundMgr');
  }

  /** The main timeline sets it before any battle. */
  static ttr: Obj<Stage | null> = null;

  private mGF: Obj<GameFramework>;
  private bSys: Obj<BattleSystem>;
  private contBack: Obj<Sprite>;
  private contLand: Obj<Sprite>;
  private contFog: Obj<Sprite>;
  private backClip: Obj<DisplayObject> | null = null;
  private landClip: Obj<DisplayObject> | null = null;
  private fogClip!: Obj<DisplayObject>;
  /** The land's outline, which is never seen. */
  private collClip: Obj<DisplayObject> | null = null;
  private fogDistance: int = 700;
  /** How high the ground is at each x. */
  private floor: int[] = [];
  private _left_scroll_flag: Obj<boolean> = false;
  private _right_scroll_flag: Obj<boolean> = false;
  private _scroll_accel = 1;
  private _fog_move_x: int = 0;
  /** @internal */
  _weather_effect: int = 0;
  private _counter_delay: int = 100;
  private baseWidth: Obj<int> = 700;
  private baseHeight: Obj<int> = 470;

  constructor(mGF: Any<GameFramework>, bSys: Any<BattleSystem>) {
    this.mGF = mGF;
    this.bSys = bSys;
    this.contBack = mGF.contBSCREEN;
    this.contLand = mGF.contBG;
    this.contFog = mGF.contFOG;
    mGF.areaWidth = LENGTH;
  }

  /** Pixels of the stage in one of the game. */
  getScale(): number {
    const { width, height } = Gamepad.viewport;
    const { baseWidth, baseHeight } = this;
    return width / height <= baseWidth / baseHeight ? width / baseWidth : height / baseHeight;
  }

  // From the game to the stage, and back.

  corX(x: number): number {
    return x * this.getScale() + Gamepad.viewport.left;
  }

  corY(y: number): number {
    return y * this.getScale() + Gamepad.viewport.top;
  }

  corX_(x: number): number {
    return (x - Gamepad.viewport.left) / this.getScale();
  }

  corY_(y: number): number {
    return (y - Gamepad.viewport.top) / this.getScale();
  }

  destroy() {
    this.mGF.destroyObjectInContainer(this.mGF.contFILTER);
    this.scrollRemove();
    for (const clip of [this.backClip, this.collClip, this.landClip, this.fogClip]) clip?.parent?.removeChild(clip);
    this.backClip = this.collClip = this.landClip = null;
    // What stood on the land: the lanterns that rise after a victory.
    this.contLand.removeChildren();
  }

  init() {
    this.fogClip = this.contFog.addChild(create('fog_of_war_mc'));
    this._weather_effect = 0;
    this.scrollInit();
    for (let x = 0; x < this.mGF.areaWidth; x++) this.floor[x] = FLAT;
  }

  setLengthArea(length: int = LENGTH) {
    this.mGF.areaWidth = length;
  }

  /** The themes are 1 snow, 2 jungle, 3 color and 4 final; the weather is 0 none, 1 snow and 2 rain. */
  createBackground(theme: int = 1, variant: int = 1, backdrop: int = 1, weather: int = 0) {
    this._weather_effect = weather;
    const name = themes[theme - 1];
    const land = name && lands[name].variants[name === 'final' ? 0 : variant - 1];
    if (!land) return;
    this.collClip = this.contLand.addChild(create(`coll_${land}_mc`));
    this.collClip.visible = false;
    scanGround(this, this.collClip, this.floor);
    this.landClip = this.contLand.addChild(create(`land_${land}_mc`));
    this.backClip = this.contBack.addChild(create(backdropOf(name, backdrop)));
  }

  createRandomBackground(theme: int = 1, weather: int = 0) {
    const chance = draw();
    // Of the six color lands the last comes up most.
    const variant = theme === 3 ? Math.min(Math.floor(chance / 0.16), 5) : Math.floor(chance * 8);
    this.createBackground(theme, variant + 1, draw() < 0.5 ? 2 : 1, weather);
  }

  /** The height of the ground. */
  getPointY(x: int = 0): int {
    const column = x | 0;
    return this.floor[Math.min(Math.max(column, 0), this.mGF.areaWidth - 1)]!;
  }

  isInsideFog(x: int = 0): boolean {
    return (x | 0) > this._fog_move_x + SIGHT;
  }

  update() {
    this.fogUpdate();
    this.weatherUpdate();
    this.scrollUpdate();
  }

  private scrollInit() {
    this.mGF.contSCROLL.x = 0;
    // The shaking at the end of a battle leaves it off its place.
    this.mGF.contSCROLLS.y = 0;
    listenToSides(this, this.bSys, listen);
    views.set(this, new FieldView(this.mGF, this.bSys.ui));
    trace('scroll inited');
  }

  private scrollRemove() {
    listenToSides(this, this.bSys, unlisten);
    viewOf(this).destroy();
  }

  private scrollX(step: int) {
    viewOf(this).scroll(step * this._scroll_accel);
    this._scroll_accel *= 1.05;
  }

  private scrollUpdate() {
    const held = this.mGF.keyMgr.getKeyHold();
    const [left, right] = battleKeys.look;
    const side = viewOf(this).lean(this._left_scroll_flag ? -1 : this._right_scroll_flag ? 1 : 0);
    if (side < 0 || held[left]) this.scrollX(5);
    else if (side > 0 || held[right]) this.scrollX(-5);
    else this._scroll_accel = 1;
    viewOf(this).update();
  }

  // Of two thumbs the last one counts.

  protected leftScrollOver(event: MouseEvent): void {
    this._left_scroll_flag = true;
    this._right_scroll_flag = false;
  }

  protected rightScrollOver(event: MouseEvent): void {
    this._right_scroll_flag = true;
    this._left_scroll_flag = false;
  }

  protected scrollOut({ currentTarget }: MouseEvent): void {
    if (currentTarget === this.bSys.ui.scrollmap.left_scroll) this._left_scroll_flag = false;
    else this._right_scroll_flag = false;
    this._scroll_accel = 1;
  }

  private fogControl(x: int = 0) {
    if (x > this.fogDistance + this.fogClip.x) this._fog_move_x = x;
  }

  private fogUpdate() {
    this.fogControl(this.bSys.walkOpenAreaX);
    if (this._fog_move_x > this.fogDistance + this.fogClip.x) this.fogClip.x += 10;
  }

  private spawnSnowBall(x: int = 100, y: int = 0) {
    create<Particle>('snow_particle_mc').initialise(this.mGF, this, x, y);
  }

  private spawnRainDrop(x: int = 100, y: int = 0) {
    create<Particle>('rain_drop_mc').initialise(this.mGF, this, x, y);
  }

  private weatherUpdate() {
    const { screenWidth } = this.mGF;
    this._counter_delay = Math.max(this._counter_delay - 1, 0);
    if (this._counter_delay > 0) return;
    if (this._weather_effect === SNOW) {
      this._counter_delay = (2 * draw()) | 0;
      this.spawnSnowBall((draw() * screenWidth) | 0, -10);
    }
    if (this._weather_effect === RAIN) {
      this._counter_delay = 6;
      for (let i = 0; i < DROPS; i++) this.spawnRainDrop((draw() * screenWidth) | 0, (400 * draw()) | 0);
    }
  }
}

/**
 * Finds the uppermost row of the outline in each column. Land has no caves, so that its surface can be followed from one column to
 * the next.
 */
function scanGround(background: BackgroundMgr, outline: DisplayObject, floor: int[]): void {
  const scale = background.getScale();
  const left = background.corX(0);
  const above = background.corY(0);
  // Asked for in the middle of its pixels, the outline is the same at any scale of the stage.
  const isLand = (x: int, y: int): boolean =>
    outline.hitTestPoint((x + 0.5) * scale + left, (y + 0.5) * scale + above, true);
  const top = Math.floor(background.corY_(outline.getBounds(BackgroundMgr.ttr).top));
  const bottom = Math.ceil(top + outline.height);
  for (let x = 0, y = top; x < LENGTH; x++) {
    if (isLand(x, y)) while (y > top && isLand(x, y - 1)) y--;
    else while (y < bottom && !isLand(x, y)) y++;
    if (y < bottom) floor[x] = y;
    else y = top;
  }
}

/** Whoever stays on a side of the screen scrolls. */
function listenToSides(background: BackgroundMgr, { ui }: BattleSystem, change: typeof listen): void {
  const { left_scroll, right_scroll } = ui.scrollmap;
  change(left_scroll, MouseEvent.MOUSE_OVER, background, background['leftScrollOver']);
  change(right_scroll, MouseEvent.MOUSE_OVER, background, background['rightScrollOver']);
  change(left_scroll, MouseEvent.MOUSE_OUT, background, background['scrollOut']);
  change(right_scroll, MouseEvent.MOUSE_OUT, background, background['scrollOut']);
}
