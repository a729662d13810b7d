import { defineConstants } from '../kernel/constants';

export const NetStreamAppendBytesAction = defineConstants(
  'flash.net::NetStreamAppendBytesAction',
  { RESET_BEGIN: 'resetBegin', RESET_SEEK: 'resetSeek', END_SEQUENCE: 'endSequence' },
  { final: true },
);
