import { defineConstants } from '../kernel/constants';

export const VideoCodec = defineConstants(
  'flash.media::VideoCodec',
  { H264AVC: 'H264Avc', SORENSON: 'Sorenson', VP6: 'VP6' },
  { final: true },
);
