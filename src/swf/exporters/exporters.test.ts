/*
 * Checks the exporter against a fake drawing that writes down each call: the order and values of a
 * whole shape, the fallback for bitmaps that can't be had, and the release of the exporter after
 * an error.
 */
import { expect, test, vi } from 'vitest';
import { BitmapData } from '../../render2d/bitmap/BitmapData';
import { SWFShapeWithStyle } from '../data/SWFShape';
import { TagDefineShape } from '../tags/TagDefineShape';
import { AS3GraphicsDataShapeExporter } from './AS3GraphicsDataShapeExporter';

/** A drawing that notes what it is told. */
function recorder(): { calls: unknown[][] } {
  const calls: unknown[][] = [];
  // `calls` itself is handed out as it is. A name the target doesn't have yields a function that
  // notes the name and its arguments, so `__moveTo(1, 2)` becomes `['__moveTo', 1, 2]`.
  return new Proxy(
    { calls },
    { get: (target, name) => target[name as 'calls'] ?? ((...v: unknown[]) => calls.push([name, ...v])) },
  );
}

const movieOf = (characters: Record<number, unknown>): any => ({
  getDefinitionTag: (id: number) => characters[id] ?? null,
});

test('a shape is recorded in a drawing, with eight values for a line', () => {
  const exporter = new AS3GraphicsDataShapeExporter();
  const drawing = recorder();
  const bitmap = new BitmapData(1, 1);
  // Comes before `init`, so it meets an empty slot and must leave no entry.
  exporter.beginFill(1);
  exporter.init(movieOf({ 5: { getInstance: () => bitmap } }), drawing as any);
  exporter.beginShape();
  exporter.beginFills();
  exporter.beginBitmapFill(5, null, false, true);
  exporter.endFills();
  // Nine values go in and eight arrive: the end caps, 'none', are dropped and the start caps,
  // 'square', stand for both.
  exporter.lineStyle(2, 0xff, 1, true, 'none', 'square', 'none', 'miter', 4);
  exporter.endLines(true);
  exporter.endShape();
  exporter.free();
  // Comes after `free`, so it too must leave no entry.
  exporter.moveTo(1, 2);
  expect(drawing.calls).toEqual([
    ['__clear'],
    ['__beginBitmapFill', bitmap, null, false, true],
    ['__lineStyle', 2, 0xff, 1, true, 'none', 'square', 'miter', 4],
    ['__lineStyle', NaN],
    ['__modified', 0],
  ]);
  expect([exporter.swf, exporter.graphics]).toEqual([null, null]);
});

test('pictures that are missing, damaged or none at all leave a plain fill', () => {
  // `vi.mocked` only changes the type, so `console.error` must already be a mock when this runs.
  vi.mocked(console.error).mockImplementation(() => {});
  const exporter = new AS3GraphicsDataShapeExporter();
  const drawing = recorder();
  const damaged = (): never => {
    throw new Error('damaged');
  };
  exporter.init(movieOf({ 5: { getInstance: damaged }, 6: {} }), drawing as any);
  for (const id of [5, 6, 7]) exporter.beginBitmapFill(id);
  expect(drawing.calls.map(([name]) => name)).toEqual(Array(3).fill('__beginFill'));
  // Only picture 5 throws. Tag 6 has no `getInstance` and 7 has no tag, and both fall back without
  // a log entry.
  expect(console.error).toHaveBeenCalledOnce();
  vi.mocked(console.error).mockClear();
});

test('a shape that cannot be drawn leaves the exporter free for the next one', () => {
  const exporter = new AS3GraphicsDataShapeExporter();
  exporter.init(movieOf({}), recorder() as any);
  const tag = new TagDefineShape();
  tag.shapes = new SWFShapeWithStyle();
  // A null record makes the export throw midway; the drawing must be released all the same.
  tag.shapes.records = [null as never];
  expect(() => tag.exportShape(exporter)).toThrow();
  expect(exporter.graphics).toBeNull();
});
