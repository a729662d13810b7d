import { Registry } from '../display/internal/Registry';
import type { BitmapData } from '../render2d/bitmap/BitmapData';
import type { SystemBitmapData } from '../render2d/bitmap/SystemBitmapData';
import { lastNeeded } from '../render2d/frame';
import { SWFEventDispatcher } from './events/SWFEventDispatcher';
import type { ITag } from './tags/ITag';

/** The pictures that a timeline defines. Those that nobody has looked at for a while give their textures back. */
export abstract class LibraryBitmaps extends SWFEventDispatcher {
  /** The tags of the pictures, in the order of the file. */
  _tagsImageData: ITag[] = [];
  /** What has been decoded of them, in the same order. */
  _bitmapDataObjects: (BitmapData | undefined)[] = [];
  /** Those that hold a texture. */
  private _activeBitmapDataObjects: Registry<BitmapData> | null = null;

  /** @internal */
  __forgetBitmaps(): void {
    this._tagsImageData = [];
    this._bitmapDataObjects = [];
    this._activeBitmapDataObjects = null;
  }

  /** @internal A picture has been decoded. */
  __addBitmapData(bitmap: BitmapData, tag: ITag): void {
    const index = this._tagsImageData.indexOf(tag);
    if (index >= 0) this._bitmapDataObjects[index] = bitmap;
  }

  /** @internal */
  __hasBitmapData(bitmap: BitmapData): boolean {
    return this._bitmapDataObjects.includes(bitmap);
  }

  /** @internal The picture has got a texture. */
  __addActiveBitmapData(bitmap: BitmapData): void {
    (this._activeBitmapDataObjects ??= new Registry()).add(bitmap);
  }

  /** @internal */
  __removeActiveBitmapData(bitmap: BitmapData): void {
    this._activeBitmapDataObjects?.remove(bitmap);
  }

  /** @internal Takes the textures of pictures that nobody has asked for in the last `idleFrames` frames. */
  __gc(frameNumber: int, idleFrames: int): void {
    const active = this._activeBitmapDataObjects;
    // From the end: the last one takes the place of one that goes.
    for (let i = (active?.size ?? 0) - 1; i >= 0; i--) {
      const bitmap = active!.at(i) as Partial<SystemBitmapData> & BitmapData;
      if (frameNumber - lastNeeded(bitmap._requestedInFrame || 0) <= idleFrames + (bitmap._idleFramesMax ?? 0))
        continue;
      bitmap.__gc?.(idleFrames);
      active!.remove(bitmap);
    }
  }
}
