import { expect, test } from 'vitest';
import { Random } from '../../core/utils/Random';
import type { DisplayObject } from '../../display/DisplayObject';
import { DisplayObjectContainer } from '../../display/DisplayObjectContainer';
import { MorphShape } from '../../display/MorphShape';
import { play } from '../testing/play';
import { randomMovie } from '../testing/randomMovie';

/** All that can be seen of an object and what is below it. */
function describeTree(object: DisplayObject): unknown {
  const internal = object.__internal;
  const { _matrix, _colorTransform } = internal.transform;
  const siblings = internal.__parentInternal?._children;
  return {
    name: object.name,
    character: internal.__swfTagUID,
    matrix: String(_matrix),
    colors: String(_colorTransform),
    isVisible: internal.__visible,
    isDrawn: internal.__disableDraw === 0,
    blendMode: object.blendMode,
    mask: internal.__mask ? siblings!.indexOf(internal.__mask.__internal) : null,
    isMask: internal.__isMaskingLayer(),
    ratio: object instanceof MorphShape ? object.__internal.__currentRatio : null,
    children:
      object instanceof DisplayObjectContainer
        ? Array.from({ length: object.numChildren }, (_, i) => describeTree(object.getChildAt(i)!))
        : [],
  };
}

const FRAMES = 24;

test('a frame is the same whichever way it is reached', () => {
  for (let seed = 1; seed <= 60; seed++) {
    const bytes = randomMovie(seed, FRAMES).publish({ isCompressed: false });
    const played = play(bytes);
    const frames: unknown[] = [null, describeTree(played.root)];
    for (let frame = 2; frame <= FRAMES; frame++) {
      played.pass();
      frames[frame] = describeTree(played.root);
    }
    for (let frame = 1; frame <= FRAMES; frame++) {
      const { root } = play(bytes);
      root.gotoAndStop(frame);
      expect(describeTree(root), `seed ${seed}, straight to frame ${frame}`).toEqual(frames[frame]);
    }
    const { root, pass } = play(bytes);
    for (let i = 0; i < 80; i++) {
      if (Random.value(3)) root.gotoAndPlay(1 + Random.value(FRAMES));
      else pass();
      const { currentFrame } = root;
      expect(describeTree(root), `seed ${seed}, step ${i} to frame ${currentFrame}`).toEqual(frames[currentFrame]);
    }
  }
});
