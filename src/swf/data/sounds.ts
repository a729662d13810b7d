import { as3 } from '../../kernel/class';
import { of, ui16, ui32, ui8 } from '../codecs';
import { record } from '../layout';
import { byte, list, when } from '../parts';

/** A point of a volume curve: a position in samples at 44.1 kHz and the volumes there; 32768 is full. */
export class SWFSoundEnvelope extends record([ui32('pos44'), ui16('leftLevel', 'rightLevel')]) {
  static {
    as3(this, 'flash.__native.format.swf.data::SWFSoundEnvelope');
  }

  toString(): string {
    return '[SWFSoundEnvelope]';
  }
}

/** How an event sound starts, or stops. */
export class SWFSoundInfo extends record([
  byte({
    syncStop: 0x20,
    syncNoMultiple: 0x10,
    hasEnvelope: 0x08,
    hasLoops: 0x04,
    hasOutPoint: 0x02,
    hasInPoint: 0x01,
  }),
  when(({ hasInPoint }) => hasInPoint, ui32('inPoint')),
  when(({ hasOutPoint }) => hasOutPoint, ui32('outPoint')),
  when(({ hasLoops }) => hasLoops, ui16('loopCount')),
  when(({ hasEnvelope }) => hasEnvelope, list('envelopeRecords', ui8, of(SWFSoundEnvelope))),
]) {
  static {
    as3(this, 'flash.__native.format.swf.data::SWFSoundInfo');
  }

  toString(): string {
    return '[SWFSoundInfo]';
  }
}
