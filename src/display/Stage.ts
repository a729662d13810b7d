/** Being written: the root of the display tree. */
export abstract class Stage {
  __fullscreen = false;
  abstract readonly body: HTMLElement;
  /** Reports what a listener threw; true when somebody took care of it. */
  abstract __handleError(error: unknown): boolean;
  abstract __updateAfterEvent(): void;
  abstract __isMouseDisabled(): boolean;
}
