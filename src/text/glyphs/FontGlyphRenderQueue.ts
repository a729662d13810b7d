import { as3 } from '../../kernel/class';
import type { FontGlyph } from '../FontGlyph';
import type { FontInstance } from '../FontInstance';
import type { FontGlyphScale } from './FontGlyphScale';

/** A form that waits for its picture. */
export class FontGlyphRenderTask {
  static {
    as3(this, 'flash.__native.text::FontGlyphRenderTask');
  }

  _fontInstance!: FontInstance;
  _fontGlyph!: FontGlyph;
  _fontGlyphScale!: FontGlyphScale;

  set(instance: FontInstance, glyph: FontGlyph, form: FontGlyphScale): this {
    this._fontInstance = instance;
    this._fontGlyph = glyph;
    this._fontGlyphScale = form;
    return this;
  }
}

/** The forms that the first pass of a frame found without pictures. What came last goes first. */
export class FontGlyphRenderQueue {
  static {
    as3(this, 'flash.__native.text::FontGlyphRenderQueue');
  }

  /** Used again in later frames. */
  readonly _queue: FontGlyphRenderTask[] = [];
  _queueLength: int = 0;

  pushTask(instance: FontInstance, glyph: FontGlyph, form: FontGlyphScale): void {
    (this._queue[this._queueLength++] ??= new FontGlyphRenderTask()).set(instance, glyph, form);
  }

  popTask(): FontGlyphRenderTask | null {
    return this._queueLength > 0 ? this._queue[--this._queueLength]! : null;
  }
}
