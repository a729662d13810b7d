import type { ByteArray } from '../../core/utils/ByteArray';
import { MPEGFrame } from './MPEGFrame';

interface MP3 {
  samples: uint;
  /** Of the first frame; 0 when there is none. */
  samplingRate: uint;
  isMono: boolean;
  /** The frames and everything between them, without the tags at both ends. */
  start: uint;
  end: uint;
}

/** Walks through an MP3 file from frame to frame. */
export function readMP3(file: ByteArray): MP3 {
  const at = (index: uint): uint => file.__get(index) ?? 0;
  const says = (index: uint, word: string): boolean =>
    String.fromCharCode(at(index), at(index + 1), at(index + 2)) === word;

  const frame = new MPEGFrame();
  const found: MP3 = { samples: 0, samplingRate: 0, isMono: false, start: 0, end: file.length };
  let position = 0;
  // The length of an ID3 tag comes in four groups of 7 bits.
  if (says(0, 'ID3')) position = 10 + ((at(6) << 21) | (at(7) << 14) | (at(8) << 7) | at(9));
  found.start = position;

  while (position < file.length) {
    if (at(position) !== 0xff || (at(position + 1) & 0xe0) !== 0xe0) {
      if (says(position, 'TAG')) {
        found.end = position;
        break;
      }
      position++;
      continue;
    }
    for (let i = 0; i < 4; i++) frame.setHeaderByteAt(i, at(position++));
    if (frame.hasCRC) for (let i = 0; i < 2; i++) frame.setCRCByteAt(i, at(position++));
    if (found.samples === 0) {
      found.samplingRate = frame.samplingrate;
      found.isMono = frame.channelMode === MPEGFrame.CHANNEL_MODE_MONO;
    }
    found.samples += frame.samples;
    position += frame.size;
  }
  return found;
}
