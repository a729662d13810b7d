/*
 * Checks the smaller text classes at their surface: how records convert their arguments, what some
 * classes answer that keep nothing of what they are given, how formats of the text engine lock,
 * and which events a platform's text hears. Apart from a stage for the last test, nothing is laid
 * out or drawn.
 */
import { expect, test } from 'vitest';
import { makeStage } from '../display/testing/tree';
import { EventDispatcher } from '../events/EventDispatcher';
import { FocusEvent } from '../events/input/FocusEvent';
import { KeyboardEvent } from '../events/input/KeyboardEvent';
import { Keyboard } from '../events/ui/Keyboard';
import { FontLookup, TextLineValidity, TextRotation } from './engine/constants';
import { ElementFormat } from './engine/ElementFormat';
import { FontDescription } from './engine/FontDescription';
import { TabStop } from './engine/TabStop';
import { CompositionAttributeRange, TextExtent, TextRun } from './records';
import { StageText, StageTextInitOptions, type StageText as PlatformText } from './StageText';
import { StageTextImpl } from './StageTextImpl';
import { TextRenderer } from './TextRenderer';
import { TextSnapshot } from './TextSnapshot';

/**
 * Gives up the types of the constructor, so that tests can pass too few values or values of the
 * wrong type.
 */
const make = (cls: unknown, ...values: unknown[]): any => new (cls as new (...values: unknown[]) => unknown)(...values);

test('records convert what they are given', () => {
  // Fractions are cut towards zero: 1.7 becomes 1, and -2.2 becomes -2 rather than -3.
  expect(make(TextRun, 1.7, -2.2, null)).toEqual({ beginIndex: 1, endIndex: -2, textFormat: null });
  expect(() => make(TextRun, 0, 0, 'bold')).toThrow('cannot convert bold');
  // A number that is left out becomes NaN and not 0, while a Boolean left out below becomes false.
  expect(make(TextExtent, 1)).toMatchObject({ width: 1, height: NaN });
  expect(make(CompositionAttributeRange, '3', 4, 1)).toEqual({
    relativeStart: 3,
    relativeEnd: 4,
    selected: true,
    converted: false,
  });
});

test('what only answers', () => {
  const texts = new TextSnapshot();
  // The answers don't depend on the arguments: nothing is found, yet any range counts as selected.
  expect([texts.charCount, texts.findText(0, 'a', true), texts.getSelected(0, 9), texts.getText(0, 9)]).toEqual([
    0,
    0,
    true,
    null,
  ]);
  // Setting is allowed but has no effect: the value reads back as null.
  TextRenderer.antiAliasType = 'advanced';
  expect([TextRenderer.antiAliasType, TextRenderer.maxLevel]).toEqual([null, 0]);
  // What the constructor is given isn't kept either, so each property answers with its empty
  // value.
  const stop = new TabStop('decimal', 40, '.');
  expect([stop.alignment, stop.position, stop.decimalAlignmentToken]).toEqual([null, 0, null]);
  expect(make(StageTextInitOptions, true).multiline).toBe(undefined);
  expect(() => new StageText()).toThrow('flash.text::StageText does not implement init');
});

test('formats of the text engine lock their fonts', () => {
  const description = new FontDescription('Body', 'bold', 'normal', FontLookup.EMBEDDED_CFF);
  description.__setCharacterId(7, 'a');
  // Taking a description into a format locks it, though nobody has set `locked`. The color of -1
  // wraps around to the unsigned 0xffffffff.
  const format = new ElementFormat(description, 12.9, -1);
  expect([format.color, format.__fontID(), format.getFontMetrics(), description.locked]).toEqual([
    0xffffffff,
    -1,
    null,
    true,
  ]);
  // Locking once more does no harm; only unlocking or changing a locked description throws.
  description.locked = true;
  expect(() => (description.locked = false)).toThrow('The FontDescription object is locked');
  expect(() => (description.fontName = 'Other')).toThrow('The FontDescription object is locked');
  format.locked = true;
  // A clone of a locked format can be changed again. It gets a description of its own, whose
  // `_hash` is null although the first one was given a character id.
  const copy = format.clone();
  expect(() => (format.fontSize = 1)).toThrow('The ElementFormat object is locked');
  copy.fontSize = 1;
  expect([copy.locked, copy.fontDescription === description, copy.fontDescription._hash]).toEqual([false, false, null]);
  expect([TextRotation.__convertToNumber('rotate270'), TextRotation.__convertToNumber('auto')]).toEqual([270, 0]);
  expect(TextLineValidity.POSSIBLY_INVALID).toBe('possiblyInvalid');
});

test("a platform's text hears of its view, but not of its commands", () => {
  const { stage } = makeStage();
  const impl = new StageTextImpl();
  // Tells whether the default of the back key was prevented. That happens as long as the text is
  // on no stage, and ends once it has been added to one.
  const back = (): boolean => {
    const event = new KeyboardEvent(KeyboardEvent.KEY_DOWN, true, false, 0, Keyboard.BACK);
    impl.dispatchEvent(event);
    return event.isDefaultPrevented();
  };
  expect(back()).toBe(true);
  stage.addChild(impl);
  expect(back()).toBe(false);
  const text = new EventDispatcher();
  const view = new EventDispatcher();
  const heard: string[] = [];
  for (const type of ['keyDown', 'focusIn'])
    text.addEventListener(type, event => heard.push(`${type} ${event.bubbles}`));
  // From here on the text repeats events of the view, so the listeners above hear what is
  // dispatched on the view alone.
  impl.addListenersForASImpl(text as PlatformText, view);
  view.dispatchEvent(new KeyboardEvent('keyDown', true, false, 0, Keyboard.A));
  // The last argument says that the control key is held. Such a key is a command and isn't passed
  // on, which leaves one "keyDown" in the list.
  view.dispatchEvent(new KeyboardEvent('keyDown', true, false, 0, Keyboard.A, 0, true));
  view.dispatchEvent(new FocusEvent('focusIn'));
  // The first event was made to bubble, but what the text tells of it doesn't.
  expect(heard).toEqual(['keyDown false', 'focusIn false']);
});
