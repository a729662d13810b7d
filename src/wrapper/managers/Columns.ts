import { Error } from '../../kernel/errors';
import type { BaseControl } from '../controls/base/BaseControl';
import type { GamepadData } from '../models/GamepadData';
import { settingsPanel } from '../settingsPanel';

type Side = 'left' | 'right';
const sides = ['left', 'right'] as const;

/** By how much a column that has no room shrinks in each try, and how small it may become. */
const SHRINKAGE = 0.98;
const SMALLEST = 0.25;

/** The half of the screen on which a finger finds a stick or wheel that lies over the game. */
const PART_OF_SCREEN = 0.5;

const isStart = ({ controlType }: BaseControl): boolean => controlType === 'start_button';
const widthOf = ({ model }: BaseControl): number => model.controlBounds.width;
const heightOf = ({ model }: BaseControl): number => model.controlBounds.height;
const largest = (controls: readonly BaseControl[], size: typeof widthOf): number => Math.max(0, ...controls.map(size));
const isFloating = ({ controlType }: BaseControl): boolean => controlType === 'joystick' || controlType === 'rotate';
const isLarge = (control: BaseControl): boolean => isFloating(control) || control.controlType === 'arrows';

/** Stacks the controls at the sides of the stage, the first one lowest. Start buttons lie at the top and take no room. */
export class Columns {
  constructor(private readonly data: GamepadData) {}

  private column(side: Side): BaseControl[] {
    return this.data.controlsList.filter(({ position }) => (position === 'left') === (side === 'left'));
  }

  /** Those that take room. */
  private stacked(side: Side): BaseControl[] {
    return this.column(side).filter(control => !isStart(control));
  }

  private get isCentred(): boolean {
    return this.data.gamepadAlignment === 'center';
  }

  private get isOverGame(): boolean {
    return this.data.gamepadForcedMode === 'transparent';
  }

  /** How much higher the lowest control stands: unless columns are centred, the middles of both lowest ones lie side by side. */
  private lift(side: Side): number {
    const [lowest] = this.stacked(side);
    return this.isCentred || !lowest ? 0 : (largest(this.data.controlsList, heightOf) - heightOf(lowest)) / 2;
  }

  private heightOf(side: Side, scale: number): number {
    const gap = this.data.currentTheme!.margin.x * scale;
    return this.stacked(side).reduce((sum, control) => sum + heightOf(control) + gap, this.lift(side) - gap);
  }

  /** That of the higher column. */
  private height(scale: number): number {
    return Math.max(...sides.map(side => this.heightOf(side, scale)));
  }

  /** The height of the room that both columns need. */
  needed(scale: number): number {
    return this.height(scale) + this.data.currentTheme!.margin.height * scale;
  }

  /** Between which heights a column can stand. */
  private limits(side: Side, scale: number): { top: number; bottom: number } {
    const { room, currentTheme, stage } = this.data;
    const { margin } = currentTheme!;
    const panel = settingsPanel();
    const corner = panel?.align === side ? panel.cover?.(stage!.stageWidth, stage!.stageHeight) : undefined;
    const isUnderCorner =
      corner && this.stacked(side).some(control => this.distance(control, side, scale) < corner.width);
    return {
      top: Math.max(room.y + (this.isCentred ? 0 : margin.y * scale), isUnderCorner ? corner.height : 0),
      bottom: room.bottom - margin.height * scale,
    };
  }

  /** Refuses more controls than the theme's screen holds. On others they may have to be smaller. */
  checkCapacity(): void {
    const { margin, baseHeight } = this.data.currentTheme!;
    for (const side of sides) {
      let height = -margin.x;
      for (const { guiModel } of this.stacked(side)) height += guiModel!.minAreaHeight + margin.x;
      if (height > baseHeight)
        throw new Error(
          `Too many controls on ${side} side.\n You have a capacity of 6 for one side.\n` +
            ' ControlButton and ControlStart use 1 place, ControlJoystic and ControlArrows use 2.',
        );
    }
  }

  /** Whether the controls, in their present size, have room beside the game or below it. */
  fit(scale: number): boolean {
    if (largest(this.data.controlsList, widthOf) > this.data.room.width) return false;
    return sides.every(side => this.hasRoom(side, scale));
  }

  private hasRoom(side: Side, scale: number): boolean {
    const { top, bottom } = this.limits(side, scale);
    // Sums of scaled sizes may end a trifle above what they were made of.
    return this.heightOf(side, scale) <= bottom - top + 1e-6;
  }

  /** Makes the controls of a column smaller until it has room on the stage. */
  shrink(scale: number): void {
    for (const side of sides)
      for (let size = scale; size > SMALLEST * scale && !this.hasRoom(side, scale); size *= SHRINKAGE)
        for (const control of this.stacked(side)) control.updateRectScale(size * SHRINKAGE);
  }

  place(scale: number, centerY: number): void {
    for (const side of sides) this.placeColumn(side, scale, centerY);
  }

  private placeColumn(side: Side, scale: number, centerY: number): void {
    const column = this.column(side);
    const { top, bottom } = this.limits(side, scale);
    const height = this.isCentred ? this.heightOf(side, scale) : this.height(scale);
    const start = Math.max(Math.min(centerY - height / 2, bottom - height), Math.min(top, bottom - height));
    this.stack(column, start + height - this.lift(side), this.data.currentTheme!.margin.x * scale);
    this.spread(side, column, scale);
    this.extend(column);
  }

  /** Upwards from `floor`. */
  private stack(column: readonly BaseControl[], floor: number, gap: number): void {
    const lowest = column.find(control => !isStart(control));
    if (lowest) lowest.model.isLower = true;
    for (const control of column) {
      if (isStart(control)) {
        control.model.controlBoundsY = 0;
        continue;
      }
      floor -= heightOf(control);
      control.model.controlBoundsY = floor;
      floor -= gap;
    }
  }

  /** From the stage's edge. */
  private distance(control: BaseControl, side: Side, scale: number): number {
    const { room, currentTheme } = this.data;
    if (this.isOverGame) return room.x + currentTheme!.margin.width * scale;
    return room.x + (Math.max(largest(this.column(side), widthOf), room.width) - widthOf(control)) / 2;
  }

  /** Across, and as wide as fingers may be beside it. */
  private spread(side: Side, column: readonly BaseControl[], scale: number): void {
    const { stageWidth } = this.data.stage!;
    const { isOverGame } = this;
    column.forEach((control, i) => {
      const { controlBounds: bounds, controlHitArea: area } = control.model;
      const above = column[i + 1];
      let distance = this.distance(control, side, scale);
      const reach = !isOverGame
        ? this.data.room.right
        : isFloating(control)
          ? stageWidth * PART_OF_SCREEN
          : bounds.width + distance;
      // Large controls over the game stand under each other's middle.
      if (isOverGame && above && isLarge(control) && isLarge(above)) distance += (widthOf(above) - bounds.width) / 2;
      bounds.x = side === 'left' ? distance : stageWidth - bounds.width - distance;
      area.x = side === 'left' ? 0 : stageWidth - reach;
      area.width = reach;
    });
  }

  /** Fingers may miss: a control also takes what lies below it, and the highest one what lies above. */
  private extend(column: readonly BaseControl[]): void {
    const { stageHeight } = this.data.stage!;
    const stacked = column.filter(control => !isStart(control));
    let floor = stageHeight;
    stacked.forEach(({ model: { controlHitArea: area } }, i) => {
      if (i === stacked.length - 1) area.y = this.isOverGame ? Math.min(area.y, stageHeight / 2) : this.data.room.y;
      area.height = floor - area.y;
      floor = area.y;
    });
  }
}
