/*
 * Makes a long run of random edits to a sprite and works out the same edits in full on a plain
 * matrix, which the comparing looks must match to six decimals. Looks come at random moments
 * because reading can move numbers from the row into the matrix, which changes the path of the
 * next edit. The child and the outer parent are never edited, so the child's concatenated matrix
 * must equal the object's own.
 */
import { expect, test } from 'vitest';
import { Matrix } from '../../core/geom/Matrix';
import { Random } from '../../core/utils/Random';
import { Sprite } from '../Sprite';
import { box } from '../testing/tree';
import { moving, wakeWhatMoved } from './moving';

const below = (limit: int): int => Random.value(limit);
/**
 * Adding 0 turns -0 into 0, since `toEqual` tells the two apart.
 */
const digits = (values: number[]): number[] => values.map(value => Math.round(value * 1e6) / 1e6 + 0);

test('an object is where it was put, whoever looks in between', () => {
  Random.seed(5);
  const child = new Sprite();
  const object = box(new Sprite(), child);
  box(new Sprite(), object);
  // The same, written down in full each time.
  const m = new Matrix();
  const own = { rotation: 0, scaleX: 1, scaleY: 1 };
  const axes = (): [number, number] => [
    Math.cos((own.rotation * Math.PI) / 180),
    Math.sin((own.rotation * Math.PI) / 180),
  ];
  const edits = [
    () => (object.x = m.tx = below(100)),
    () => (object.y = m.ty = below(100) / 3),
    () => {
      const angle = below(360) - 180;
      // Whoever has it already stays skewed.
      if (angle === own.rotation) return;
      object.rotation = own.rotation = angle;
      const [cosine, sine] = axes();
      Object.assign(m, { a: cosine * own.scaleX, b: sine * own.scaleX, c: -sine * own.scaleY, d: cosine * own.scaleY });
    },
    () => {
      object.scaleX = own.scaleX = below(9) / 2 - 2;
      const [cosine, sine] = axes();
      m.a = cosine * own.scaleX;
      if (own.rotation !== 0) m.b = sine * own.scaleX;
    },
    () => {
      object.scaleY = own.scaleY = below(9) / 2 - 2;
      const [cosine, sine] = axes();
      m.d = cosine * own.scaleY;
      // After the skewed matrix below, c stays 0.5 and only d follows the scale.
      if (own.rotation !== 0) m.c = -sine * own.scaleY;
    },
    () => {
      // Upright, and skewed.
      Object.assign(own, { rotation: 0, scaleX: 2, scaleY: Math.hypot(0.5, 1.5) });
      // `scaleY` is about 1.58 here, never a half step, so the next `scaleY` edit cannot return
      // early as unchanged and leave d at 1.5.
      object.transform.matrix = m.__setTo(2, 0, 0.5, 1.5, below(100), 7);
    },
  ];
  const looks = [
    () => expect(digits([object.x, object.y, object.rotation])).toEqual(digits([m.tx, m.ty, own.rotation])),
    () => expect(digits([object.scaleX, object.scaleY])).toEqual(digits([own.scaleX, own.scaleY])),
    () => expect(digits(Object.values(object.transform.matrix!))).toEqual(digits(Object.values(m))),
    () => expect(digits(Object.values(child.transform.concatenatedMatrix!))).toEqual(digits(Object.values(m))),
    // What frames do, with and without a pass over the tree.
    () => moving.forgetNews(),
    wakeWhatMoved,
  ];
  for (let i = 0; i < 20000; i++) {
    edits[below(edits.length)]!();
    if (below(2)) looks[below(looks.length)]!();
  }
});
