/*
 * Defines a read-only record around one int, with named constants from 0 to 8; nothing here
 * rejects a number outside them.
 */
import { defineRecord } from '../../kernel/defineRecord';

/** What a stream is doing. */
export const AVPlayState = defineRecord('flash.media::AVPlayState', Object, [['state', 'int']], {
  prefix: 'm_',
  readonly: true,
  constantType: 'int',
  constants: {
    UNINITIALIZED: 0,
    READY: 1,
    BUFFERING: 2,
    PLAYING: 3,
    PAUSED: 4,
    EOF: 5,
    SUSPENDED: 6,
    TRICK_PLAY: 7,
    UNRECOVERABLE_ERROR: 8,
  },
});
export type AVPlayState = InstanceType<typeof AVPlayState>;
