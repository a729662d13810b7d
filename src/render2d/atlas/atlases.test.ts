/*
 * Checks where both kinds of atlas place images and when they evict them. Time is the static frame
 * number of DynamicAtlas, which the tests set by hand. The packed atlas is tested for its cuts,
 * the reuse of places, the limits of eviction and, with random sizes, for overlaps; the atlas of
 * fixed slots for its choice of slot and the age at which slots are freed.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { frame } from '../frame';
import { DynamicAtlas } from './DynamicAtlas';
import type { DynamicAtlasEntry } from './DynamicAtlasEntry';
import { DynamicAtlasFixedScheme } from './DynamicAtlasFixedScheme';
import { DynamicAtlasFloatScheme } from './DynamicAtlasFloatScheme';

const now = (n: int): void => void (DynamicAtlas._frameNumber = n);
const place = (entry: DynamicAtlasEntry | null): number[] | null => entry && [entry._posX, entry._posY];

beforeEach(() => {
  // Only the places matter here.
  vi.spyOn(DynamicAtlas.prototype, 'initBitmapData').mockImplementation(() => {});
  // Two seconds are 42 frames at this rate, the number on which the eviction tests are built.
  frame.rate = 21;
  now(0);
});

test('images are packed from the top left, the larger rest staying whole', () => {
  const atlas = new DynamicAtlasFloatScheme(0, 4096, 768);
  expect(place(atlas.selectPos(100, 50, 1, null))).toEqual([0, 0]);
  // The first cut left a row 50 high, so this image goes beside the first, and the next, 60 high,
  // below that row.
  expect(place(atlas.selectPos(100, 50, 2, null))).toEqual([100, 0]);
  expect(place(atlas.selectPos(100, 60, 3, null))).toEqual([0, 50]);
  expect(place(atlas.selectPos(768, 10, 4, null))).not.toBeNull();
  expect(atlas.selectPos(769, 10, 5, null)).toBeNull();
});

test('an image keeps its place while it fits', () => {
  const atlas = new DynamicAtlasFloatScheme(0, 256, 256);
  const entry = atlas.selectPos(64, 64, 1, null)!;
  expect(atlas.selectPos(60, 64, 1, entry)).toBe(entry);
  // The place just freed is too narrow for 128, so the image goes to the right of it, and the next
  // small image gets the freed one.
  const larger = atlas.selectPos(128, 64, 1, entry)!;
  expect([place(larger), larger._userData]).toEqual([[64, 0], 1]);
  expect(place(atlas.selectPos(64, 64, 2, null))).toEqual([0, 0]);
});

test('idle images make room, at most once in two seconds; undeletable ones never do', () => {
  const atlas = new DynamicAtlasFloatScheme(0, 128, 128);
  const fill = (key: int): DynamicAtlasEntry | null => atlas.selectPos(64, 128, key, null);
  const kept = fill(1)!;
  kept._undel = true;
  const idle = fill(2)!;
  now(58);
  idle.refresh(2);
  // At 101 and 142 the eviction of frame 100 is too recent. At 143 another may run, and the image
  // of frame 100 goes; at 200 the one of 143 does.
  const tries = [100, 101, 142, 143, 200].map(n => {
    now(n);
    return fill(n)?._userData ?? null;
  });
  // The first try may clean up at once: what was drawn 42 frames ago goes.
  expect(tries).toEqual([100, null, null, 143, 200]);
  expect(kept._userData).toBe(1);
});

test('an image that was drawn 41 frames ago stays', () => {
  const atlas = new DynamicAtlasFloatScheme(0, 64, 64);
  const entry = atlas.selectPos(64, 64, 1, null)!;
  now(100);
  entry.refresh(1);
  now(141);
  expect(atlas.selectPos(64, 64, 2, null)).toBeNull();
});

test('a full atlas takes small images again as soon as some place is freed', () => {
  const atlas = new DynamicAtlasFloatScheme(0, 128, 128);
  for (let key = 0; key < 4; key++) atlas.selectPos(64, 64, key, null);
  now(100);
  // Everything is idle: one large image takes the place of four, the next ones find the free rest.
  expect(atlas.selectPos(128, 64, 10, null)).not.toBeNull();
  // The free half, 128 by 64, takes exactly four of these. No eviction can help, since one has
  // just run in this frame.
  for (let key = 11; key < 15; key++) expect(atlas.selectPos(32, 64, key, null), `${key}`).not.toBeNull();
});

test('no two images overlap, whatever comes and goes', () => {
  const atlas = new DynamicAtlasFloatScheme(0, 512, 200);
  const entries = new Map<int, { entry: DynamicAtlasEntry; width: int; height: int }>();
  let seed = 7;
  const random = (n: int): int => (seed = (seed * 48271) % 2147483647) % n;
  for (let key = 0; key < 4000; key++) {
    now(key);
    const width = 1 + random(key % 9 ? 40 : 200);
    const height = 1 + random(60);
    const entry = atlas.selectPos(width, height, key, null);
    if (entry) entries.set(key, { entry, width, height });
    for (const [other, { entry: place }] of entries) {
      // No key comes twice, so a place that no longer answers to its key was evicted and may hold
      // another image.
      if (!place.verify(other)) entries.delete(other);
      else if (random(30) === 0) {
        atlas.freePos(other, place);
        entries.delete(other);
      }
    }
    if (key % 50) continue;
    const area = new Uint8Array(512 * 512);
    for (const { entry: e, width: w, height: h } of entries.values())
      for (let y = e._posY; y < e._posY + h; y++)
        for (let x = e._posX; x < e._posX + w; x++) if (area[y * 512 + x]++) expect.fail(`overlap at ${x}, ${y}`);
    expect(entries.size).toBeGreaterThan(0);
  }
});

test('slots: the smallest that hold the image, from the top left', () => {
  // Cells of 256 are cut into slots of 128, 64, 32 and 16. An image of 20 by 30 needs 32, so it
  // goes to the third cell, at 0, 256, whose 64 slots are then full.
  const atlas = new DynamicAtlasFixedScheme(0, 512, 2, [2, 4, 8, 16]);
  expect(atlas._maxFragmentWH).toBe(128);
  const slots = Array.from({ length: 64 }, (_, key) => atlas.selectPos(20, 30, `glyph ${key}`, null)!);
  expect([0, 1, 8].map(i => place(slots[i]!))).toEqual([
    [0, 256],
    [32, 256],
    [0, 288],
  ]);
  // One frame too early for slots last used at frame 0. The image does not move up to the free
  // slots of 64 either.
  now(59);
  expect([atlas.selectPos(30, 30, 'late', null), atlas.selectPos(129, 1, 'large', null)]).toEqual([null, null]);
  // A glyph that has grown moves to a larger slot; its old one is free at once.
  const grown = atlas.selectPos(33, 33, 'glyph 5', slots[5]!)!;
  expect([place(grown), place(atlas.selectPos(30, 30, 'late', null))]).toEqual([
    [256, 0],
    [160, 256],
  ]);
  now(60);
  slots[63]!.refresh('glyph 63');
  // The slots idle since frame 0 are freed in order, so 62 comes last and is handed out first:
  // column 6, row 7. Slot 5, taken at frame 59, stays with its new key.
  expect(place(atlas.selectPos(30, 30, 'later', null))).toEqual([192, 480]);
  expect(slots.filter((slot, i) => slot.verify(`glyph ${i}`))).toEqual([slots[63]]);
});
