/** What the tags do that neither define nor place anything, by their codes. All others are just kept. */
import type { SWFTimelineContainer } from './SWFTimelineContainer';
import type { TagSetBackgroundColor } from './tags/fileTags';
import type { ITag } from './tags/ITag';
import type { TagSoundStreamBlock, TagSoundStreamHead, TagStartSound, TagStartSound2 } from './tags/soundTags';
import type { TagDefineSceneAndFrameLabelData, TagFrameLabel } from './tags/structureTags';
import type { TagExportAssets, TagImportAssets, TagSymbolClass } from './tags/symbolTags';
import type { TagJPEGTables } from './tags/TagDefineBits';
import type { TagVideoFrame } from './tags/videoTags';
import { Scene } from './timeline/Scene';
import { SoundStream } from './timeline/SoundStream';

/**
 * `switches` is the container class itself. Its static members are looked up anew for each tag, so
 * a changed switch applies from the next tag on.
 */
type Action<T extends ITag> = (timeline: SWFTimelineContainer, tag: T, switches: typeof SWFTimelineContainer) => void;

/**
 * A further head replaces the stream, and blocks that follow go to the new one.
 */
const startStream: Action<TagSoundStreamHead> = (timeline, head, { sExtractSoundStream }) => {
  if (sExtractSoundStream) timeline._soundStream = new SoundStream(head);
};

const importAssets: Action<TagImportAssets> = (timeline, tag, { sDecodeImportData }) => {
  if (sDecodeImportData) timeline._tagsImportAssets.push(tag);
};

/**
 * `satisfies` checks the shape of the table while each entry keeps the type of its own tag.
 */
const actions = {
  /** SetBackgroundColor */
  9: (timeline, { color }: TagSetBackgroundColor) => (timeline.backgroundColor = color),
  /** JPEGTables */
  8: (timeline, tag: TagJPEGTables) => (timeline.jpegTablesTag = tag),
  /** StartSound and StartSound2 */
  15: ({ currentFrame }, tag: TagStartSound) => (currentFrame.sounds ??= []).push(tag),
  // Kept apart from the sounds of tag 15. Either list is created only when a frame gets its first
  // such tag.
  89: ({ currentFrame }, tag: TagStartSound2) => (currentFrame.soundClasses ??= []).push(tag),
  /** SoundStreamHead, SoundStreamHead2 and SoundStreamBlock */
  18: startStream,
  45: startStream,
  19(timeline, block: TagSoundStreamBlock, { sExtractSoundStream }) {
    const stream = timeline._soundStream;
    // Blocks that come before any head have no stream to join and are dropped.
    if (!sExtractSoundStream || !stream) return;
    // The stream starts where its first block is, not its head: with the head in frame 0 and the
    // first block in frame 3, `startFrame` is 3. This must come before the flag is set.
    if (!timeline.hasSoundStream) stream.startFrame = timeline.currentFrame.frameNumber;
    timeline.hasSoundStream = true;
    stream.__append(block);
  },
  /** FrameLabel */
  43(timeline, { frameName }: TagFrameLabel) {
    const { frameNumber } = timeline.currentFrame;
    const labels = timeline.frameLabels.get(frameNumber);
    // A frame can have several labels, kept in the order of their tags.
    if (labels) labels.push(frameName!);
    else timeline.frameLabels.set(frameNumber, [frameName!]);
    // Counts from 1 higher than `frameLabels`: a label at frame number 4 is filed under 4 there
    // but gets index 5 here. If a name occurs twice, the later frame wins.
    timeline.frameIndexes[frameName!] = frameNumber + 1;
  },
  /** ExportAssets, SymbolClass, ImportAssets and ImportAssets2 */
  56: (timeline, { assets }: TagExportAssets) => timeline._assets.push(...assets),
  // Entries of several tags gather in one list, in the order of the tags.
  76: (timeline, { symbols }: TagSymbolClass) => timeline._symbols.push(...symbols),
  57: importAssets,
  71: importAssets,
  /** VideoFrame */
  61(timeline, tag: TagVideoFrame, { sDecodeVideoFrames }) {
    if (!sDecodeVideoFrames) return;
    const frames = timeline._tagsVideoFrame.get(tag.streamId);
    // The array is indexed by the frame's own number, so it may have holes: a first tag with
    // number 5 gives length 6. A repeated number replaces the earlier tag.
    if (frames) frames[tag.frameNum] = tag;
    else timeline._tagsVideoFrame.set(tag.streamId, Object.assign([], { [tag.frameNum]: tag }));
  },
  /** DefineSceneAndFrameLabelData; the labels also come as tags of their own. */
  86(timeline, { scenes }: TagDefineSceneAndFrameLabelData) {
    for (const { offset, name } of scenes) timeline._scenes.push(new Scene(offset, name));
  },
} satisfies Record<uint, Action<any>>;

/**
 * The wider type makes callers check for undefined, which is what codes without an entry give.
 */
export const controlTags: Readonly<Record<uint, Action<any> | undefined>> = actions;
