import { DisplayObject } from '../../display/DisplayObject';
import type { Stage } from '../../display/Stage';

/** Glyphs that nobody names for some time lose their pictures. So texts on the stage are asked for theirs, even while they stand still. */
export function noteStage(text: DisplayObject, stage: Stage | null): void {
  if (stage) DisplayObject.sTextObjects.add(text);
  else DisplayObject.sTextObjects.remove(text);
}
