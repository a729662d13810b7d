import { DisplayObject } from '../../display/DisplayObject';
import { as3 } from '../../kernel/class';
import { NetStream } from '../../media/NetStream';
import { Video as PublicVideo } from '../../media/Video';
import type { TagDefineVideoStream } from '../tags/videoTags';
import { showsTag } from './showsTag';

/** Width and height, where both are above 0. */
const ownSize = (values: readonly unknown[]): readonly int[] => {
  const size = values.slice(0, 2).map(value => (value as number) | 0);
  return size.length === 2 && size.every(side => side > 0) ? size : [];
};

/** A video of a movie. The timeline chooses its picture. */
export class Video extends showsTag<TagDefineVideoStream, typeof PublicVideo>(PublicVideo, 'Video', ownSize) {
  static {
    as3(this, 'flash.__native.format.swf.instance::Video');
  }

  /** The timeline chooses the first picture before the rest of the object is built. */
  override presetTag(definition: unknown): void {
    super.presetTag(definition);
    if (this.__tag) this.__build(this.__tag);
  }

  override __build({ width, height, deblocking, smoothing, characterId, codecId }: TagDefineVideoStream): void {
    this.__width = width;
    this.__height = height;
    this.deblocking = deblocking;
    this.smoothing = !!smoothing;
    if (!this.__netStream || this.__netStream._disposed) {
      const stream = new NetStream();
      stream.__setCharacterID(characterId);
      stream.__setCodecID(codecId);
      this.attachNetStream(stream);
    }
    DisplayObject.__addVideoObject(this);
  }
}
