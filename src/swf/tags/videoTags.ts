/** Videos on a timeline. The tags hold them; the video engine decodes the frames that are shown. */
import { of, ui16, ui8 } from '../codecs';
import { VideoCodecID, VideoDeblockingType } from '../data/constants';
import { SWFRectangle } from '../data/SWFRectangle';
import { byte, view } from '../parts';
import { SWFTimelineContainer } from '../SWFTimelineContainer';
import { IDefinitionTag } from './ITag';
import { tag, tagClass } from './Tag';

/**
 * The fields stand in the order in which the tag has them. One byte holds both filters: smoothing
 * is its lowest bit and deblocking the three bits above, so 0x07 means smoothing plus the two
 * lower deblocking bits.
 */
export class TagDefineVideoStream extends tag([
  ui16('characterId', 'numFrames', 'width', 'height'),
  byte({ smoothing: 0x01 }, { deblocking: 0x0e }),
  ui8('codecId'),
]) {
  static {
    tagClass(this, 'DefineVideoStream', { code: 60, version: 6, is: IDefinitionTag, shownAs: 'Video' });
  }

  __text(indent: uint, flags: uint): string {
    return [
      `ID: ${this.characterId}`,
      `Frames: ${this.numFrames}`,
      `Width: ${this.width}`,
      `Height: ${this.height}`,
      `Deblocking: ${VideoDeblockingType.toString(this.deblocking)}`,
      `Smoothing: ${this.smoothing}`,
      `Codec: ${VideoCodecID.toString(this.codecId)}`,
    ].join(', ');
  }
}

export class TagVideoFrame extends tag([ui16('streamId', 'frameNum'), view('_videoData')]) {
  static {
    tagClass(this, 'VideoFrame', { code: 61, version: 6 });
  }

  __process(timeline: SWFTimelineContainer): void {
    // While decoding is switched off the tag leaves no trace on the timeline.
    if (!SWFTimelineContainer.sDecodeVideoFrames) return;
    const frames = timeline._tagsVideoFrame.get(this.streamId);
    // A frame lies in the list at its own number, not in order of arrival: if number 5 comes
    // first, the list has length 6 with holes before it. A second tag with the same stream and
    // number replaces the first.
    if (frames) frames[this.frameNum] = this;
    else timeline._tagsVideoFrame.set(this.streamId, Object.assign([], { [this.frameNum]: this }));
  }

  get videoData() {
    return this._videoData;
  }

  __text(indent: uint, flags: uint): string {
    return `StreamID: ${this.streamId}, Frame: ${this.frameNum}`;
  }
}

/** The middle of a clip that keeps its corners when it is scaled. */
export class TagDefineScalingGrid extends tag([ui16('characterId'), of(SWFRectangle)('splitter')]) {
  static {
    tagClass(this, 'DefineScalingGrid', { code: 78, version: 8, is: IDefinitionTag });
  }

  /** The dictionary has the clip itself under this number. */
  __process(timeline: SWFTimelineContainer, index: uint): void {
    // Keeps the index of the tag, not the tag itself. A later grid for the same character
    // overwrites the earlier one.
    timeline._scalingGrids.set(this.characterId, index);
  }

  __text(indent: uint, flags: uint): string {
    return `CharacterID: ${this.characterId}, Splitter: ${this.splitter}`;
  }
}
