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

  /** The room that a column takes and that it leaves above and below. */
  private measure(side: Side, scale: number): { height: number; top: number; bottom: number } {
    const { margin } = this.data.currentTheme!;
    const gap = margin.x * scale;
    let height = 0;
    if (this.isCentred) for (const control of this.stacked(side)) height += heightOf(control) + (height && gap);
    else {
      const count = Math.max(...sides.map(each => this.stacked(each).length));
      height = this.tallest * count + gap * Math.max(0, count - 1);
    }
    const hasTop = !this.isCentred || settingsPanel()?.align === side;
    return { height, top: hasTop ? margin.y * scale : 0, bottom: margin.height * scale };
  }

  private get tallest(): number {
    return largest(this.data.controlsList, heightOf);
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

  /** Whether the controls, in their present size, have room beside the game. */
  fit(scale: number): boolean {
    const { stage, offsetX, controlsList } = this.data;
    if (largest(controlsList, widthOf) > offsetX) return false;
    return sides.every(side => {
      const { height, top, bottom } = this.measure(side, scale);
      return height + top + bottom <= stage!.stageHeight;
    });
  }

  /** Makes the controls of a column smaller until it has room on the stage. */
  shrink(scale: number): void {
    for (const side of sides)
      for (let size = scale; size > SMALLEST * scale && this.sticksOut(side, scale); size *= SHRINKAGE)
        for (const control of this.stacked(side)) control.updateRectScale(size * SHRINKAGE);
  }

  /** Whether the highest control has no room, even with the lowest one at the bottom. */
  private sticksOut(side: Side, scale: number): boolean {
    const { stage, currentTheme } = this.data;
    const { top, bottom } = this.measure(side, scale);
    const stacked = this.stacked(side);
    this.stack(stacked, stage!.stageHeight - bottom, currentTheme!.margin.x * scale);
    // Sums of scaled sizes may end a trifle above what they were made of.
    return stacked.length > 0 && stacked[stacked.length - 1]!.model.controlBounds.y < top - 1e-6;
  }

  place(scale: number, centerY: number): void {
    for (const side of sides) this.placeColumn(side, scale, centerY);
  }

  private placeColumn(side: Side, scale: number, centerY: number): void {
    const { stageHeight } = this.data.stage!;
    const column = this.column(side);
    const { height, top, bottom } = this.measure(side, scale);
    const lowest = stageHeight - bottom - height;
    const start = Math.max(Math.min(centerY - height / 2, lowest), Math.min(top, lowest));
    this.stack(column, start + height, this.data.currentTheme!.margin.x * scale);
    this.spread(side, column, scale);
    this.extend(column, side === 'left' ? 0 : bottom);
  }

  /** Upwards from `floor`. */
  private stack(column: readonly BaseControl[], floor: number, gap: number): void {
    const { tallest, isCentred } = this;
    const lowest = column.find(control => !isStart(control));
    if (lowest) lowest.model.isLower = true;
    for (const control of column) {
      const height = heightOf(control);
      if (isStart(control)) {
        control.model.controlBoundsY = 0;
        continue;
      }
      control.model.controlBoundsY = floor - (isCentred ? height : (tallest + height) / 2);
      floor -= height + gap;
    }
  }

  /** Across, and as wide as fingers may be beside it. */
  private spread(side: Side, column: readonly BaseControl[], scale: number): void {
    const { stage, currentTheme, offsetX, gameWidth } = this.data;
    const { stageWidth } = stage!;
    const { isOverGame } = this;
    const inset = currentTheme!.margin.width * scale;
    const columnWidth = Math.max(largest(column, widthOf), offsetX);
    column.forEach((control, i) => {
      const { controlBounds: bounds, controlHitArea: area } = control.model;
      const above = column[i + 1];
      // From the stage's edge. Large controls over the game stand under each other's middle.
      let distance = isOverGame ? inset : (columnWidth - bounds.width) / 2;
      if (isOverGame && above && isLarge(control) && isLarge(above)) distance += (widthOf(above) - bounds.width) / 2;
      const reach = !isOverGame
        ? (stageWidth - gameWidth) / 2
        : isFloating(control)
          ? stageWidth * PART_OF_SCREEN
          : bounds.width + inset;
      bounds.x = side === 'left' ? distance : stageWidth - bounds.width - distance;
      area.x = side === 'left' ? 0 : stageWidth - reach;
      area.width = reach;
    });
  }

  /** Fingers may miss: a control also takes what lies below it, and the highest one what lies above. */
  private extend(column: readonly BaseControl[], top: number): void {
    const { stageHeight } = this.data.stage!;
    const stacked = column.filter(control => !isStart(control));
    let floor = stageHeight;
    stacked.forEach(({ model: { controlHitArea: area } }, i) => {
      if (i === stacked.length - 1) area.y = this.isOverGame ? Math.min(area.y, stageHeight / 2) : top;
      area.height = floor - area.y;
      floor = area.y;
    });
  }
}
