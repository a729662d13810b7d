/*
 * Counts the glyph pictures uploaded for a drawn frame, with the upload replaced by a spy that
 * copies nothing. The tests change labels between frames and judge the caches by that count, or by
 * how many atlases and glyph forms are left. Time passes for the atlases only through the frame
 * number.
 */
import { beforeAll, beforeEach, expect, test, vi, type MockInstance } from 'vitest';
import { makeStage, type TestStage } from '../../display/testing/tree';
import { DynamicAtlas } from '../../render2d/atlas/DynamicAtlas';
import { frame } from '../../render2d/frame';
import { FontManager } from '../FontManager';
import { forgetGlyphs, loadDeviceFonts } from '../testing/fonts';
import { TextField } from '../TextField';
import { TextFormat } from '../TextFormat';
import { FontAtlas } from './FontAtlas';

let stage: TestStage;
let uploads: MockInstance<FontAtlas['uploadFragment']>;
beforeAll(loadDeviceFonts);
beforeEach(() => {
  // Atlases and glyph forms outlive a test, and pictures left from an earlier one would lower the
  // counts.
  forgetGlyphs();
  stage = makeStage();
  stage.ctx.isRecording = false;
  frame.rate = 60;
  uploads = vi.spyOn(FontAtlas.prototype, 'uploadFragment').mockReturnValue();
});

/** Draws a frame, and answers how many glyphs were rasterised for it. */
function pass(): uint {
  uploads.mockClear();
  // Atlases tell by this number how long ago a glyph was shown; if it stood still, none would be
  // forgotten.
  frame.number = ++DynamicAtlas._frameNumber;
  stage.frame();
  return uploads.mock.calls.length;
}

function label(text: string, size: uint = 20): TextField {
  const field = new TextField();
  field.defaultTextFormat = new TextFormat(null, size);
  field.text = text;
  field.width = 600;
  stage.stage.addChild(field);
  return field;
}

/** Glyph forms that exist. */
const countForms = (): uint =>
  FontManager._fonts.reduce((sum, font) => [...font!._glyphs.values()].reduce((n, g) => n + g._scales.size, sum), 0);

test('a glyph is rasterised once for each scale and rotation', () => {
  const field = label('a bad cab');
  const steps = [
    () => (field.x = 7.3),
    () => (field.scaleX = field.scaleY = 2),
    () => (field.rotation = 30),
    () => (field.rotation = 0),
    // Less than a quarter of a pixel for an em.
    () => (field.scaleX = field.scaleY = 2.01),
    () => (field.text = 'dad'),
    () => (field.text = 'add e'),
  ];
  // The first four are a, b, d and c; the space uploads nothing. Turning back to 0 finds the forms
  // of scale 2 again, and in the last text only e is new.
  expect([pass(), ...steps.map(step => (step(), pass()))]).toEqual([4, 0, 4, 4, 0, 0, 0, 1]);
});

test('labels that turn and grow for 10,000 frames take no more and more memory', () => {
  const [turning, growing, title] = [label('12:34 turning'), label('growing'), label('WAVE', 40)];
  const run = (frames: uint): number[] => {
    for (let i = 0; i < frames; i++) {
      turning.rotation += 0.7;
      growing.scaleX = growing.scaleY = 1 + (i % 700) / 300;
      // Some hundred pixels high.
      title.scaleX = title.scaleY = 1 + (i % 90) / 6;
      pass();
    }
    return [FontManager._atlases.length, countForms()];
  };
  const [atlases, forms] = run(2000);
  const [atlasesLater, formsLater] = run(8000);
  expect(atlasesLater).toBeLessThanOrEqual(atlases! + 2);
  expect(formsLater).toBeLessThan(forms! * 1.5);
});

test('a text that stands still keeps its glyphs, however many others come and go', () => {
  const still = label('quiet');
  const busy = label('');
  pass();
  for (let i = 0; i < 300; i++) {
    busy.scaleX = busy.scaleY = 1 + i / 400;
    busy.text = String.fromCharCode(...Array.from({ length: 40 }, (_, n) => 33 + ((i + n) % 90)));
    pass();
  }
  stage.stage.removeChild(busy);
  // A glyph's form holds no translation, so an upload here would mean a lost slot.
  still.x++;
  expect(pass()).toBe(0);
  // Nobody needs the others any more.
  stage.stage.removeChild(still);
  for (let i = 0; i < 70; i++) pass();
  const count = FontManager._atlases.length;
  label('QUIET, and everything else that fits into a line');
  pass();
  // The new glyphs have to fit into slots given up during the empty frames.
  expect(FontManager._atlases.length).toBe(count);
});
