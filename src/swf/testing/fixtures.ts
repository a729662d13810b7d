/** Movies for tests. */
import { ByteArray } from '../../core/utils/ByteArray';
import { fixtures } from '../../kernel/codec/testing/fixtures';
import { SWF } from '../SWF';
import pictures from './files/pictures.swf?bytes';
import video from './files/video.swf?bytes';
import { makeSample } from './sample';

/** Four frames of silence. */
function silence(): Uint8Array {
  const frame = new Uint8Array(417);
  frame.set([0xff, 0xfb, 0x90, 0x64]);
  return Uint8Array.from({ length: 4 * frame.length }, (_, i) => frame[i % frame.length]!);
}

/** Everything that the authoring tool writes. Needs the codec module. */
export const sampleMovie = (isCompressed = false): Uint8Array<ArrayBuffer> =>
  makeSample({ png: fixtures['alpha.png'], font: fixtures['sans.ttf'], mp3: silence() }).publish({ isCompressed });

/** Small movies that another program wrote: pictures with sound, and video. */
export const foreignMovies = { pictures, video };

export const load = (bytes: Uint8Array): SWF => new SWF(new ByteArray().__fromSubUint8Array(bytes));

export function publish(movie: SWF): Uint8Array<ArrayBuffer> {
  const bytes = new ByteArray();
  movie.publish(bytes);
  return bytes.__data();
}
