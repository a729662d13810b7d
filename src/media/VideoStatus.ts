import { defineConstants } from '../kernel/constants';

export const VideoStatus = defineConstants(
  'flash.media::VideoStatus',
  { UNAVAILABLE: 'unavailable', SOFTWARE: 'software', ACCELERATED: 'accelerated' },
  { final: true },
);
