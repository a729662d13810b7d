/** Videos for tests: noise that decodes to pictures of many shades, each unlike the others. */
import { Rectangle } from '../../core/geom/Rectangle';
import { ByteArray } from '../../core/utils/ByteArray';
import { SubByteArray } from '../../core/utils/SubByteArray';
import type { Character } from '../../swf/author/Character';
import type { Movie } from '../../swf/author/Movie';
import { TagDefineVideoStream, TagVideoFrame } from '../../swf/tags/videoTags';
import { seeded } from '../../testing/seeded';

/** The size of every picture. */
export const [WIDTH, HEIGHT] = [48, 32];

/** Begins a key frame of 3 × 2 macroblocks, and one that builds on the frame before it. */
const heads = { k: [0x10, 0x36, 2, 3, 2, 3], d: [0x90] };

function picture(kind: 'k' | 'd', seed: int): number[] {
  const random = seeded(seed);
  return Array.from({ length: 200 }, (_, i) => heads[kind][i] ?? Math.floor(random() * 256));
}

/** A frame for each letter: k for a key frame, d for one that builds on others, x for a damaged one, a space for none. */
export function videoFrames(kinds: string, { streamId = 1, codecId = 4 } = {}): TagVideoFrame[] {
  const frames: TagVideoFrame[] = [];
  Array.from(kinds).forEach((kind, frameNum) => {
    if (kind === ' ') return;
    const data = kind === 'x' ? [0x90, 0] : picture(kind as 'k' | 'd', frameNum + 1);
    // Behind the colours come those of a second picture, whose luma is the alpha.
    if (codecId === 5)
      data.unshift(0, 0, data.length, ...data.splice(0), ...picture(kind as 'k' | 'd', 100 + frameNum));
    const _videoData = new SubByteArray(new ByteArray().__fromSubUint8Array(Uint8Array.from(data)));
    frames[frameNum] = Object.assign(new TagVideoFrame(), { streamId, frameNum, _videoData });
  });
  return frames;
}

/** Adds a video to a movie. The number of a picture is a placement's `ratio: number / 0xffff`. */
export function addVideo(movie: Movie, kinds: string, { id = 900, codecId = 4, width = WIDTH, height = HEIGHT } = {}) {
  const head = { characterId: id, numFrames: kinds.length, width, height, codecId };
  const frames = videoFrames(kinds, { streamId: id, codecId }).filter(Boolean);
  movie['definitions'].push(Object.assign(new TagDefineVideoStream(), head), ...frames);
  return { id, bounds: new Rectangle(0, 0, width, height) } as Character;
}
