/*
 * Exercises `Transform` against a hand-made display object, so its copying, change flags and 3D
 * state can be checked without a display tree. Each test builds its own object, sets properties
 * through the public accessors, then reads back both the values and the calls recorded by the
 * mocks. The expected numbers are raw bit values, so renumbering the flags breaks them.
 */
import { expect, test, vi } from 'vitest';
import { ColorTransform } from '../core/geom/ColorTransform';
import { Matrix } from '../core/geom/Matrix';
import { Matrix3D } from '../core/geom/Matrix3D';
import type { DisplayObject } from './DisplayObject';
import { Transform } from './Transform';

/** A display object as far as transforms know it. */
function makeObject(parent: DisplayObject | null = null) {
  const internal = {
    __edited: 0,
    __parent: parent,
    __renderParent: null,
    transform: null as Transform | null,
    __applyTransform: vi.fn(),
    __setDisableDraw: vi.fn(),
    __getWorldTransform: () => new Matrix(2),
  };
  // One mock stands for both routes: matrices report through `__place.replaced`, colours through
  // `__setDirty`.
  const dirty = vi.fn();
  const object = { __internal: internal, __place: { replaced: dirty }, __setDirty: dirty } as unknown as DisplayObject;
  // The transform is also stored on `internal`, because a child reads its parent's colours through
  // `__internal.transform`.
  return { object, internal, transform: (internal.transform = new Transform(object)), dirty };
}

test('a matrix is copied in and out, cut to the unit of movies', () => {
  const { transform, internal, dirty } = makeObject();
  transform.matrix = new Matrix(1, 0, 0, 1, 10.037);
  transform.matrix!.tx = 99;
  expect(transform.matrix!.tx).toBe(10);
  expect(internal.__edited).toBe(32);
  transform.matrix = new Matrix(2);
  // The first matrix differs from identity only in `tx`, giving 6; the second changes `a` from 1
  // to 2, which adds the content bit, 8.
  expect(dirty.mock.calls).toEqual([[6], [14]]);
  expect(internal.__applyTransform.mock.calls).toEqual([[0], [0]]);
});

test('without a matrix the object stays where it is', () => {
  const { transform, dirty } = makeObject();
  transform.matrix = null;
  expect([transform.matrix, transform.concatenatedMatrix, transform._matrix.a]).toEqual([null, null, 1]);
  expect(dirty).not.toHaveBeenCalled();
  transform.matrix = new Matrix();
  // The 2 comes from the fake world transform; the object's own `a` is still 1.
  expect(transform.concatenatedMatrix!.a).toBe(2);
});

test('colours tell the object when it appears or vanishes', () => {
  const { transform, internal, dirty } = makeObject();
  const alpha = (value: number): number => {
    transform.colorTransform = new ColorTransform(1, 1, 1, value);
    return internal.__setDisableDraw.mock.calls.length;
  };
  // Only crossing 0.01 counts: 0.02 to 0.005 hides the object, 0.005 to 1 shows it again.
  // Repeating an equal colour returns early, hence four dirty calls for six sets.
  expect([alpha(1), alpha(0.5), alpha(0.02), alpha(0.005), alpha(0.005), alpha(1)]).toEqual([0, 0, 0, 1, 1, 2]);
  expect(dirty.mock.calls).toEqual([[1], [1], [1], [1]]);
  expect(internal.__edited).toBe(16);
  expect(() => (transform.colorTransform = null as any)).toThrow('Parameter colorTransform must be non-null.');
});

test('colours add up on the way to the stage', () => {
  const root = makeObject();
  root.transform.colorTransform = new ColorTransform(1, 1, 1, 1, 20);
  const { transform } = makeObject(root.object);
  transform.colorTransform = new ColorTransform(0.5, 1, 1, 1, 10);
  const { redMultiplier, redOffset } = transform.concatenatedColorTransform;
  // The parent's offset is scaled by the child's multiplier: 10 + 0.5 * 20 = 20.
  expect([redMultiplier, redOffset]).toEqual([0.5, 20]);
  expect(transform.concatenatedColorTransform).toBe(transform.concatenatedColorTransform);
});

test('3D comes and goes', () => {
  const { transform } = makeObject();
  expect(transform.matrix3D).toBe(null);
  transform._rotationX = 30;
  // No 3D matrix is set yet, so null leaves the lone rotation alone; further down, the same
  // assignment clears it.
  transform.matrix3D = null;
  expect(transform._rotationX).toBe(30);
  const m = new Matrix3D();
  m.appendTranslation(1, 2, 3);
  transform.matrix3D = m;
  transform.matrix3D.identity();
  expect(transform.matrix3D.position.z).toBe(3);
  transform._z = 5;
  transform.matrix3D = null;
  expect([transform.matrix3D, transform._z, transform._rotationX]).toEqual([null, null, null]);

  transform.perspectiveProjection.fieldOfView = 20;
  transform.perspectiveProjection = null;
  expect(transform.perspectiveProjection.fieldOfView).toBe(55);
  expect(() => new Transform(null as any)).toThrow('Parameter displayObject must be non-null.');
});
