import { expect, test } from 'vitest';
import { Random } from '../../core/utils/Random';
import type { DisplayObject } from '../../display/DisplayObject';
import { DisplayObjectContainer } from '../../display/DisplayObjectContainer';
import { MorphShape } from '../../display/MorphShape';
import { Sprite } from '../../display/Sprite';
import { Movie } from '../author/Movie';
import { play } from '../testing/play';
import { randomMovie } from '../testing/randomMovie';
import type { MovieClip } from './MovieClip';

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

/** Limbs that mostly just move. One of them is a morph, and one comes and goes. */
function figure(): Movie {
  const movie = new Movie({ width: 96, height: 64, frameRate: 21 });
  const square = movie.shape(pen => pen.fill(0xcc3300).rect(0, 0, 10, 10));
  const morph = movie.morph(
    pen => pen.fill(0xffcc00).rect(0, 0, 10, 10),
    pen => pen.fill(0xffcc00).rect(0, 0, 20, 5),
  );
  const limbs = ['head', undefined, 'arm', undefined, 'leg'].map((name, i) =>
    movie.stage.place(i === 3 ? morph : square, { name, x: 10 * i }),
  );
  for (let frame = 0; frame < FRAMES; frame++) {
    const flag = frame % 8 === 3 ? movie.stage.place(square, { name: 'flag', depth: 9 }) : null;
    movie.stage.frame();
    flag?.remove();
    for (const limb of limbs) {
      if (Random.value(2)) limb.change({ x: Random.value(60), rotation: Random.value(3) * 15 });
      if (Random.value(12) === 0) limb.change({ alpha: Random.value(100) / 100 });
      if (Random.value(20) === 0) limb.change({ visible: Random.value(2) > 0 });
    }
    if (frame % 5 > 2) limbs[3]!.change({ ratio: (frame % 5) / 5 });
  }
  return movie;
}

/** What the game's code may do to a child of a clip, or to the clip because of it. */
const edits: readonly ((child: DisplayObject, clip: MovieClip) => unknown)[] = [
  child => (child.x += 7),
  child => (child.alpha = 0.5),
  child => (child.visible = !child.visible),
  child => (child.name = 'renamed'),
  (child, clip) => Object.assign(clip, { arm: child }),
  (child, clip) => clip.setChildIndex(child, 0),
  (child, clip) => clip.removeChild(child),
  (child, clip) => clip.addChildAt(new Sprite(), clip.getChildIndex(child)),
  child => child.__stopAllMovieClips(true, -1),
  (_, clip) => clip.gotoAndPlay(1 + Random.value(FRAMES)),
];

test('a clip that plays on shows what it would show if it looked at everything in each frame', () => {
  for (let seed = 1; seed <= 60; seed++) {
    Random.seed(seed);
    const bytes = figure().publish({ isCompressed: false });
    const [stepping, looking] = [true, false].map(isStepping => {
      const { root, swf, pass } = play(bytes);
      if (!isStepping) for (const frame of swf._frames) frame.__step = null;
      Random.seed(seed);
      return Array.from({ length: 3 * FRAMES }, () => {
        const child = root.getChildAt(Random.value(root.numChildren))!;
        if (Random.value(4) === 0) edits[Random.value(edits.length)]!(child, root);
        pass();
        return [describeTree(root), (root as MovieClip & { arm?: DisplayObject }).arm?.name];
      });
    });
    expect(stepping, `seed ${seed}`).toEqual(looking);
  }
});
