/*
 * Checks how frames record what tags do to them, and how layers sum up the frames of a movie. The
 * first tests feed hand-made tags straight to frames and look at sharing, memory and the rules for
 * a second tag at an occupied depth. The last one publishes a movie, reads it back and builds its
 * layers.
 */
import { expect, test } from 'vitest';
import { Movie } from '../author/Movie';
import {
  HAS_CHARACTER,
  HAS_MATRIX,
  HAS_NAME,
  HAS_RATIO,
  MOVE,
  TagPlaceObject2,
  TagRemoveObject2,
} from '../tags/TagPlaceObject';
import { load } from '../testing/fixtures';
import { Frame } from './Frame';
import { Layer } from './Layer';
import { LayerStrip } from './LayerStrip';

/**
 * The flags decide which fields count; a character of 0 means that the tag names none.
 */
const tag = (flags1: uint, depth = 1, characterId = 0): TagPlaceObject2 =>
  Object.assign(new TagPlaceObject2(), { flags1, depth, characterId });

test('frames share their objects until one changes', () => {
  const first = new Frame();
  expect([first.getObjects(), first.getObjectsSortedByDepth()]).toEqual([undefined, Frame.sHelperEmptyObjects]);
  for (const depth of [10, 2, 1]) first.placeObject(depth, tag(HAS_CHARACTER, depth, 5));
  expect(first.getObjectsSortedByDepth().map(({ depth }) => depth)).toEqual([1, 2, 10]);
  const second = first.clone();
  const third = second.clone();
  // A clone of a clone points to the first frame, not to the one between, so finding the objects
  // takes one step however long the chain is.
  expect([second.getObjects(), third._source]).toEqual([first.getObjects(), first]);
  third.placeObject(20, tag(MOVE | HAS_MATRIX, 2));
  third.removeObject(Object.assign(new TagRemoveObject2(), { depth: 1 }));
  // Only the third frame has changed: it lost depth 1, while the second still sees depth 2 without
  // a matrix.
  expect([first.getObjects()!.size, second.getObjects()!.get(2)!.m, third.getObjects()!.size]).toEqual([
    3,
    undefined,
    2,
  ]);
  // No object is marked as a keyframe, because the first write to the third frame clones those
  // placed in the first, and clones drop the mark.
  expect(third.toString(2)).toBe(
    '  [0] Start: 0, Length: 1\n    Depth: 2, CharacterId: 5, PlacedAt: 2, LastModifiedMatrixAt: 20\n    Depth: 10, CharacterId: 5, PlacedAt: 10',
  );
});

/** The values that are kept for an object and all that it leads to. */
function countKept(root: object): uint {
  // A set also visits what is added during the loop, so this reaches everything below the root and
  // counts shared objects once.
  const kept = new Set([root]);
  let count = 0;
  for (const object of kept)
    for (const value of object instanceof Map ? object.values() : Object.values(object)) {
      count++;
      if (typeof value === 'object' && value !== null) kept.add(value as object);
    }
  return count;
}

test('a long timeline costs what happens in it, not what stands in it', () => {
  const frames = [new Frame()];
  for (let depth = 1; depth <= 1000; depth++) frames[0]!.placeObject(depth, tag(HAS_CHARACTER, depth, 5));
  for (let i = 1; i <= 1000; i++) {
    frames.push(frames[i - 1]!.clone());
    // Each frame moves another depth. With 1000 objects copied per frame there would be a million
    // entries, far above the limit of 300000.
    frames[i]!.placeObject(1000 + i, tag(MOVE | HAS_MATRIX, i));
  }
  expect(countKept(frames)).toBeLessThan(150 * (1000 + 1000));
});

const NAME = HAS_CHARACTER | HAS_NAME | HAS_MATRIX;
test.each<[string, TagPlaceObject2, string]>([
  ['a move changes what it says', tag(MOVE | HAS_RATIO), 'character 5 by 1, name 1, matrix 1, ratio 2'],
  ['without the move flag the rest is forgotten', tag(HAS_RATIO), 'character 5 by 1, ratio 2'],
  [
    'another character takes the place',
    tag(HAS_CHARACTER | MOVE | HAS_MATRIX, 1, 6),
    'character 6 by 2, name 1, matrix 2',
  ],
  ['or begins anew', tag(HAS_CHARACTER, 1, 6), 'character 6 by 2'],
  ['the same character again changes as a move does', tag(HAS_CHARACTER, 1, 5), 'character 5 by 1, name 1, matrix 1'],
])('%s', (_, change, expected) => {
  // The numbers expected above are tag indexes: 1 for the first placement, 2 for the change under
  // test. "By 1" thus means that the first tag still counts as the one that placed the character.
  const frame = new Frame();
  frame.placeObject(1, tag(NAME, 1, 5));
  frame.placeObject(2, change);
  const { characterId, p, n, m, r } = frame.getObjects()!.get(1)!;
  const parts = Object.entries({ name: n, matrix: m, ratio: r }).filter(([, index]) => index !== undefined);
  expect([`character ${characterId} by ${p}`, ...parts.map(part => part.join(' '))].join(', ')).toBe(expected);
});

test('layers tell what happens at each depth', () => {
  const movie = new Movie({ width: 9, height: 9, frameRate: 21 });
  const dot = movie.shape(pen => pen.fill(1).rect(0, 0, 1, 1));
  const morph = movie.morph(
    pen => pen.fill(1).rect(0, 0, 1, 1),
    pen => pen.fill(2).rect(0, 0, 2, 2),
  );
  const { stage } = movie;
  stage.place(dot, { depth: 2 });
  stage.frame(2);
  // Two frames have passed, so this lands in frame 2, counted from 0. The move falls in frame 3
  // and the morph in frame 5, which gives the strips 0-1, 2-4 and 5.
  const moving = stage.place(dot, { depth: 5 });
  stage.frame();
  moving.change({ x: 3 });
  stage.frame(2);
  moving.replace(morph);
  stage.frame();
  const swf = load(movie.publish({ isCompressed: false }));
  swf.buildLayers();
  expect(swf._layers!.map(String)).toEqual([
    'Depth: 2, Frames: 6\n  Strips:\n    [0] Frames: 0-5, Type: STATIC',
    [
      'Depth: 5, Frames: 6',
      '  Strips:',
      '    [0] Frames: 0-1, Type: SPACER',
      '    [1] Frames: 2-4, Type: MOTIONTWEEN',
      '    [2] Frame: 5, Type: SHAPETWEEN',
    ].join('\n'),
  ]);
  const layer = swf._layers![1]!;
  // Frames 0 to 2 touch the first two strips, and 4 to 99 the last two. A region that ends before
  // it begins, or lies behind the last frame, finds none.
  const regions = [
    [0, 2],
    [4, 99],
    [5, 2],
    [6, 9],
  ].map(([from, to]) => layer.getStripsForFrameRegion(from!, to!).length);
  expect([regions, String(new LayerStrip(9, 3, 3)), String(new Layer(1, 2))]).toEqual([
    [2, 2, 0, 0],
    'Frame: 3, Type: unknown',
    'Depth: 1, Frames: 2',
  ]);
});
