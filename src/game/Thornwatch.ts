/*
 * Puts the game's movie on the stage and keeps it fitted to the area it is given. The constructor
 * sets up the stage, creates the movie and then calls `Init`, which listens for the viewport,
 * starts the gamepad wrapper and builds the context menu. From then on each viewport event moves
 * and scales this sprite, and the movie inside follows as its child.
 */
import type { getMeta } from '../app/embed';
import { Point } from '../core/geom/Point';
import type { Rectangle } from '../core/geom/Rectangle';
import type { DisplayObject } from '../display/DisplayObject';
import { Sprite } from '../display/Sprite';
import { StageAlign } from '../display/stage/StageAlign';
import { StageScaleMode } from '../display/stage/StageScaleMode';
import type { Event } from '../events/Event';
import { ContextMenu } from '../events/ui/ContextMenu';
import { ContextMenuItem } from '../events/ui/ContextMenuItem';
import { as3, definitionOf, type Class } from '../kernel/class';
import { Gamepad } from '../wrapper/Gamepad';
import { fitScale } from './framework/fit';
import { listen } from './listen';

/** The document: it holds the game's movie, and fits it into the area that the wrapper leaves to the game. */
export class Thornwatch extends Sprite {
  static {
    as3(this, 'Thornwatch');
  }

  static iGameVersion: string = '1.0.47';

  /**
   * Runs for each instance once `super()` has returned. `asc.getMeta` has to be defined by then,
   * or construction throws.
   */
  Game: Class = definitionOf<typeof getMeta>('asc.getMeta')!('Embed', [
    { key: 'source', value: '{17-Thornwatch}/assets/Thornwatch.swf' },
  ])!;
  /**
   * The size at which the game is laid out. Both the gamepad wrapper and the scale in `onResize`
   * start from it, so they have to agree.
   */
  baseWidth: uint = 700;
  baseHeight: uint = 470;
  private game: DisplayObject;

  constructor() {
    super();
    // Read within the constructor, so the stage must be known as soon as `super()` returns, before
    // anyone could add this sprite to a parent.
    const stage = this.stage!;
    stage.scaleMode = StageScaleMode.NO_SCALE;
    stage.align = StageAlign.TOP_LEFT;
    stage.__touch.areAllMice = true;
    this.game = new (this.Game as new () => DisplayObject)();
    this.addChild(this.game);
    this.Init();
  }

  Init(): void {
    const stage = this.stage!;
    // The first of these events comes from within the call below.
    listen(stage, 'viewport', this, this.onResize);
    Gamepad.initialize(stage, new Point(this.baseWidth, this.baseHeight), []);
    const menu = new ContextMenu();
    menu.hideBuiltInItems();
    // Has to follow `hideBuiltInItems`, which would switch the quality item off again.
    menu.builtInItems.quality = true;
    menu.customItems!.push(new ContextMenuItem(`version: ${Thornwatch.iGameVersion}`));
    this.contextMenu = menu;
  }

  /**
   * The position is the corner of the area, and one factor serves both axes, so the picture keeps
   * its proportions.
   */
  onResize({ data }: Event & { data: Rectangle }): void {
    this.x = data.x;
    this.y = data.y;
    this.scaleX = this.scaleY = fitScale(data.width, data.height, this.baseWidth, this.baseHeight);
  }
}
