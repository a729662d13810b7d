import { expect, test } from 'vitest';
import { Sheet } from '../../../drawing/svg';
import { act, type Key } from './acting';
import { jointOf, orderOf, readPose } from './poses';

const sheet = new Sheet(
  'cat.svg',
  `<svg>
  <g id="cat"><use href="#cat.pan"/><use href="#cat.head" transform="translate(0 -80)"/>
    <g transform="translate(10 -50) rotate(170)"><use href="#cat.arm"/><g transform="translate(0 20) rotate(-30)"><use href="#cat.paw"/></g></g></g>
  <g id="cat.blow"><use href="#cat.head" transform="translate(20 -60)"/><use href="#cat.lids" transform="translate(20 -60)"/>
    <g transform="translate(10 -50) rotate(-170)"><use href="#cat.arm"/><g transform="translate(0 20) rotate(30)"><use href="#cat.paw"/></g></g>
    <use href="#cat.pan" transform="translate(40 0)"/></g>
</svg>`,
);
const poses = { cat: readPose(sheet, 'cat'), blow: readPose(sheet, 'cat.blow') };
const keys: readonly Key[] = [
  { at: 0 },
  { at: 10, pose: 'blow', ease: 'even', tweaks: { paw: { turn: 8 } } },
  { at: 12, pose: 'blow', isAsleep: true },
];
const at = (frame: int) => act(look => (look ? poses.blow : poses.cat), keys, frame);
const partAt = (frame: int, name: string) => at(frame).find(({ slot }) => slot === `cat.${name}`)!;

test('a limb turns the short way, and carries what hangs on it', () => {
  expect(partAt(5, 'arm').rotation).toBeCloseTo(180);
  // The arm points up, the elbow is straight, and half of what the key adds has come.
  const paw = partAt(5, 'paw');
  expect([paw.x, paw.y, paw.rotation].map(Math.round)).toEqual([10, -70, 184]);
});

test('a part that comes forward has a place behind and one in front', () => {
  expect(orderOf(Object.values(poses))).toEqual(['cat.pan', 'cat.head', 'cat.lids', 'cat.arm', 'cat.paw', 'cat.pan']);
  expect(at(4)[0]!.slot).toBe('cat.pan');
  expect(
    at(6)
      .map(({ slot }) => slot)
      .pop(),
  ).toBe('cat.pan');
});

test('lids lie on the head, and only while the figure sleeps', () => {
  expect(partAt(10, 'lids')).toBeUndefined();
  expect(partAt(12, 'lids')).toMatchObject({ x: 20, y: -60 });
});

test.each([
  ['translate(3 4) rotate(200) scale(2 1)', [3, 4, 200, 2, 1]],
  ['translate(3,4) rotate(90, 10, 0)', [13, -6, 90, 1, 1]],
  ['matrix(0 2 -1 0 5 6)', [5, 6, 90, 2, 1]],
  ['matrix(.70710678,.70710679,-.70710678,.70710678,1,2)', [1, 2, 45, 1, 1]],
  ['scale(-1 1) rotate(30)', [0, 0, 150, 1, -1]],
])('a part is placed by %s', (transform, [x, y, rotation, scaleX, scaleY]) => {
  const joint = jointOf(transform);
  const rounded = Object.fromEntries(Object.entries(joint).map(([key, value]) => [key, Number(value.toFixed(6))]));
  expect(rounded).toEqual({ x, y, rotation, scaleX, scaleY });
});

test('what a pose would lose is named', () => {
  const hats = new Sheet('hats.svg', '<svg><g id="cat"><use href="#head"/><path d="M0 0h9v9z"/></g></svg>');
  expect(() => readPose(hats, 'cat')).toThrow('hats.svg, drawing "cat": poses only place what is drawn elsewhere.');
  const cats = new Sheet('cats.svg', '<svg><g id="cat"><use href="#head" transform="skewX(10)"/></g></svg>');
  expect(() => readPose(cats, 'cat')).toThrow('cats.svg, drawing "cat": transform="skewX(10)" slants.');
  const pale = new Sheet('pale.svg', '<svg><g id="cat"><g opacity=".5"><use href="#head"/></g></g></svg>');
  expect(() => readPose(pale, 'cat')).toThrow('pale.svg, drawing "cat": poses do not fade "head".');
});

test('a part stays where it is when an editor moves its original, and its clones back', () => {
  const moved = new Sheet(
    'cat.svg',
    `<svg><g id="head" transform="translate(7 3)"/><g id="cat"><use href="#head" transform="rotate(30 -4.5621778 12.098076)"/>
    <g transform="translate(60 10)"><use href="#head" transform="translate(-7 -3)"/></g></g></svg>`,
  );
  const joints = readPose(moved, 'cat').map(piece => piece.joints.map(({ x, y }) => [Math.round(x), Math.round(y)]));
  expect(joints).toEqual([[[10, 10]], [[60, 10]]]);
});
