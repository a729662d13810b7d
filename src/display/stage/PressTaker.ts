/**
 * Keeps presses from the game, as touch controls do. A press is one of the mouse or of a finger, whose serial is its `id`. Places are the
 * stage's.
 */
export interface PressTaker {
  /** Somebody presses there. Where the answer is true, the game hears nothing of that press, and whoever has the focus keeps it. */
  press(x: number, y: number, id: int): boolean;
  move(x: number, y: number, id: int): void;
  /** Also for a press of which the page never tells how it ends. */
  release(id: int): void;
}
