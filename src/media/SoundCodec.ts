import { defineConstants } from '../kernel/constants';

export const SoundCodec = defineConstants(
  'flash.media::SoundCodec',
  { NELLYMOSER: 'NellyMoser', SPEEX: 'Speex', PCMA: 'pcma', PCMU: 'pcmu' },
  { final: true },
);
