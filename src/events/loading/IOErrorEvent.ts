/*
 * Describes an I/O error event on top of `ErrorEvent`, whose constructor gets the message and id
 * through `base`.
 */
import { tag } from '../../kernel/metaTags';
import { defineEvent, inherited } from '../defineEvent';
import { ErrorEvent } from './ErrorEvent';

const inspectable = [tag('Inspectable', { environment: 'none' })];

/**
 * `text` and `errorID` stand in the same order as the parameters of `base`; a change to one order
 * needs the other.
 */
export const IOErrorEvent = defineEvent('flash.events::IOErrorEvent', ErrorEvent, {
  own: [
    ['text', 'String', '', inherited],
    ['errorID', 'int', 0, inherited],
  ],
  base: (message: string, id: int) => [message, id],
  shows: 'eventPhase text',
  constants: {
    IO_ERROR: 'ioError',
    NETWORK_ERROR: 'networkError',
    DISK_ERROR: 'diskError',
    VERIFY_ERROR: 'verifyError',
  },
  memberTags: { NETWORK_ERROR: inspectable, DISK_ERROR: inspectable, VERIFY_ERROR: inspectable },
});
export type IOErrorEvent = InstanceType<typeof IOErrorEvent>;
