/** Lets movies play in tests without a page. */
import { DisplayObject } from '../../display/DisplayObject';
import { wakeWhatMoved } from '../../display/internal/moving';
import type { Registry } from '../../display/internal/Registry';
import '../../display/loading/Loader';
import { timelineObjects, enterTimelines, exitTimelines } from '../../display/stage/timelines';
import { makeStage, type TestStage } from '../../display/testing/tree';
import { ByteArray } from '../../core/utils/ByteArray';
import { gameHash } from '../../kernel/class';
import { current } from '../../kernel/current';
import { frame } from '../../render2d/frame';
import { WebGLContext2D } from '../../render2d/WebGLContext2D';
import type { Movie } from '../author/Movie';
import type { DecodableTag } from '../decodeQueue';
import { MovieClip } from '../instance/MovieClip';
import '../instance/Bitmap';
import '../instance/MorphShape';
import '../instance/Shape';
import '../instance/SimpleButton';
import '../instance/Sprite';
import { SWF } from '../SWF';

export interface Player extends TestStage {
  swf: SWF;
  root: MovieClip;
  /** Lets frames of the stage pass. */
  pass: (frames?: uint) => void;
}

let last: { movie: Movie | Uint8Array; swf: SWF } | undefined;

/** The file that played last has been read already. On a page its pictures and sounds would be those of the test before. */
function load(movie: Movie | Uint8Array): SWF {
  if (movie === last?.movie && movie instanceof Uint8Array && typeof document === 'undefined') return last.swf;
  const bytes = movie instanceof Uint8Array ? movie : movie.publish({ isCompressed: false });
  // Under this name symbols find the classes of the game.
  const swf = new SWF(new ByteArray().__fromSubUint8Array(bytes), gameHash);
  last?.swf.unregister();
  last = { movie, swf };
  swf.register();
  // Within a test pictures are there at once.
  for (const tag of swf._tagsImageData) (tag as DecodableTag).decode();
  return swf;
}

/** Loads the movie, registers it and puts its main timeline on a stage. */
export function play(movie: Movie | Uint8Array, isOnStage = true): Player {
  // The last movie's objects are on lists that would keep them, and work on.
  const lists: readonly Registry<object>[] = [timelineObjects, DisplayObject.sTextObjects];
  for (const list of lists) while (list.size) list.remove(list.at(0));
  for (const listeners of DisplayObject.sBroadcastEvents.values()) listeners.length = 0;
  wakeWhatMoved();
  const { context } = current;
  const page = makeStage();
  // Browser tests draw with a context of their own.
  if (context instanceof WebGLContext2D) current.context = context;
  const swf = load(movie);
  // Movies can make only so many objects in one frame.
  frame.number++;
  const root = new (MovieClip as new (movie: SWF) => MovieClip)(swf);
  if (isOnStage) page.stage.addChild(root);
  exitTimelines(1);
  return {
    ...page,
    swf,
    root,
    pass(frames = 1) {
      for (let i = 0; i < frames; i++) {
        enterTimelines(1);
        frame.number++;
        exitTimelines(1);
      }
    },
  };
}
