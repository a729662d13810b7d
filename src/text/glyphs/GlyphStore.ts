import { ASM } from '../../kernel/codec/ASM';
import { ASMMemOwner } from '../../kernel/codec/ASMMemOwner';
import type { Address } from '../../kernel/codec/ModuleCPP';
import { current } from '../../kernel/current';
import type { DynamicAtlasEntry } from '../../render2d/atlas/DynamicAtlasEntry';
import type { FontGlyph } from '../FontGlyph';
import type { FontInstance } from '../FontInstance';
import { TextRuler } from '../TextRuler';
import { FontAtlas } from './FontAtlas';
import { FontGlyphRenderQueue, type FontGlyphRenderTask } from './FontGlyphRenderQueue';
import { FontGlyphScale } from './FontGlyphScale';

/**
 * Keeps the pictures of glyphs. In the first pass of a frame every text names the forms that it will draw; the first text that is
 * drawn then has all new ones rasterised. What was named in a frame keeps its slot in that frame.
 */
export abstract class GlyphStore extends TextRuler {
  /** Each at its own index. */
  static readonly _atlases: FontAtlas[] = [];
  static readonly _glyphRenderQueue = new FontGlyphRenderQueue();
  /** A block of the codec module's memory, in which glyphs are rasterised. */
  static _cppBufferPtr: Address = 0;
  static _cppBufferSize: uint = 0;

  /** Says that a form will be drawn in this frame. */
  static predrawGlyph(instance: FontInstance, glyph: FontGlyph, form: FontGlyphScale): void {
    if (form._state === FontGlyphScale._STATE_IN_RENDER_QUEUE) return;
    if (form.hasPicture()) {
      form._aEntry?.refresh(form);
      return;
    }
    form._state = FontGlyphScale._STATE_IN_RENDER_QUEUE;
    GlyphStore._glyphRenderQueue.pushTask(instance, glyph, form);
  }

  /** Rasterises all that wait. */
  static renderGlyphs(): void {
    let task: FontGlyphRenderTask | null;
    while ((task = GlyphStore._glyphRenderQueue.popTask())) GlyphStore.renderGlyph(task);
  }

  static renderGlyph({ _fontInstance, _fontGlyph, _fontGlyphScale: form }: FontGlyphRenderTask): void {
    const { _width, _height } = form;
    // If memory runs out here, the next frame tries again.
    form._state = FontGlyphScale._STATE_NEW;
    GlyphStore.reallocCppBuffer(_width, _height);
    const { _cppBufferPtr, _cppBufferSize } = GlyphStore;
    const picture = _fontInstance.renderGlyphToCppBuffer(_cppBufferPtr, _cppBufferSize, _fontGlyph, form);
    const slot = (form._aEntry = GlyphStore.__findSlot(form));
    GlyphStore._atlases[slot._aIndex]!.uploadFragment(picture, _width, _height, slot);
    form._state = FontGlyphScale._STATE_IN_ATLAS;
  }

  private static __findSlot(form: FontGlyphScale): DynamicAtlasEntry {
    const side = Math.max(form._width, form._height);
    const atlases = GlyphStore._atlases;
    for (const atlas of atlases) {
      const slot = atlas.selectPos(side, side, form, null);
      if (slot) return slot;
    }
    let index = atlases.findIndex(atlas => atlas.isForgotten());
    if (index >= 0) atlases[index]!.dispose();
    else index = atlases.length;
    // Once for each canvas: the browser knows the listener.
    current.context?.__canvas.addEventListener('webglcontextrestored', GlyphStore.__forgetPictures);
    return (atlases[index] = new FontAtlas(index, side)).selectPos(side, side, form, null)!;
  }

  /** The GPU has lost them all. Texts on show find that out in the next pass. */
  private static readonly __forgetPictures = (): void => {
    for (const atlas of GlyphStore._atlases.splice(0)) atlas.dispose();
  };

  /** Makes the block hold at least so many pixels. */
  static reallocCppBuffer(width: uint, height: uint): void {
    const size = width * height * 4;
    if (GlyphStore._cppBufferSize >= size) return;
    if (GlyphStore._cppBufferPtr) ASM.freeBuffer(GlyphStore._cppBufferPtr);
    GlyphStore._cppBufferPtr = GlyphStore._cppBufferSize = 0;
    GlyphStore._cppBufferPtr = ASM.getBuffer(size, ASMMemOwner.OWNER_FONT);
    GlyphStore._cppBufferSize = size;
  }
}
