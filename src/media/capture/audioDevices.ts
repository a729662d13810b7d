/** Microphones and other audio devices: a page has none to offer. */
import { EventDispatcher } from '../../events/EventDispatcher';
import { as3, register } from '../../kernel/class';
import { defineConstants } from '../../kernel/constants';
import { defineRecord } from '../../kernel/defineRecord';
import { api } from '../../kernel/metaTags';
import { defineSurface, surface } from '../../kernel/surface';
import { as } from '../../kernel/types';

export const Microphone = defineRecord(
  'flash.media::Microphone',
  surface(EventDispatcher, {
    methods: {
      setLoopBack: ['void', 'Boolean?'],
      setSilenceLevel: ['void', 'Number', 'int?'],
      setUseEchoSuppression: ['void', 'Boolean'],
    },
    accessors: {
      activityLevel: 'readonly Number',
      index: 'readonly int',
      muted: 'readonly Boolean',
      name: 'readonly String',
      silenceLevel: 'readonly Number',
      silenceTimeout: 'readonly int',
      useEchoSuppression: 'readonly Boolean',
    },
    static: {
      methods: {
        getMicrophone: ['flash.media::Microphone', 'int?'],
        getEnhancedMicrophone: ['flash.media::Microphone', 'int?'],
      },
      accessors: { isSupported: 'readonly Boolean', names: 'readonly Array' },
    },
  }),
  [
    ['codec', 'String'],
    ['enableVAD', 'Boolean'],
    ['encodeQuality', 'int'],
    ['enhancedOptions', 'flash.media::MicrophoneEnhancedOptions'],
    ['framesPerPacket', 'int'],
    ['gain', 'Number'],
    ['noiseSuppressionLevel', 'int'],
    ['rate', 'int'],
    ['soundTransform', 'flash.media::SoundTransform'],
  ],
  { prefix: '', takes: false },
);

export const MicrophoneEnhancedMode = defineConstants(
  'flash.media::MicrophoneEnhancedMode',
  {
    FULL_DUPLEX: 'fullDuplex',
    HALF_DUPLEX: 'halfDuplex',
    HEADSET: 'headset',
    SPEAKER_MUTE: 'speakerMute',
    OFF: 'off',
  },
  { final: true, tags: [api('672')] },
);

const modes: readonly unknown[] = Object.values(MicrophoneEnhancedMode);

export class MicrophoneEnhancedOptions {
  static {
    as3(this, 'flash.media::MicrophoneEnhancedOptions', { final: true, meta: [api('672')] });
  }

  private m_mode: string = MicrophoneEnhancedMode.FULL_DUPLEX;
  private m_echoPath: int = 128;
  private m_nlp: boolean = true;
  private m_isVoiceDetected: int = -1;

  get mode(): string {
    return this.m_mode;
  }
  set mode(value: string) {
    const mode = as(value, String);
    if (modes.includes(mode)) this.m_mode = mode!;
  }

  get echoPath(): int {
    return this.m_echoPath;
  }
  set echoPath(value: int) {
    const path = value | 0;
    if (path === 128 || path === 256) this.m_echoPath = path;
  }

  get nonLinearProcessing(): boolean {
    return this.m_nlp;
  }
  set nonLinearProcessing(value: boolean) {
    this.m_nlp = !!value;
  }

  get autoGain(): boolean {
    return false;
  }
  set autoGain(value: boolean) {}

  get isVoiceDetected(): int {
    return this.m_isVoiceDetected;
  }
  set isVoiceDetected(value: int) {
    this.m_isVoiceDetected = value | 0;
  }
}

export const AudioDeviceManager = defineSurface('flash.media::AudioDeviceManager', EventDispatcher, {
  empty: { deviceNames: 'readonly Array', selectedDeviceIndex: 'int' },
  static: {
    missing: {
      getInstance: ['flash.media::AudioDeviceManager'],
      audioDeviceManager: 'readonly flash.media::AudioDeviceManager',
    },
    empty: { isSupported: 'readonly Boolean' },
  },
});

export const AudioOutputChangeReason = defineConstants('flash.media::AudioOutputChangeReason', {
  USER_SELECTION: 'userSelection',
  DEVICE_CHANGE: 'deviceChange',
});

export const AudioPlaybackMode = defineConstants('flash.media::AudioPlaybackMode', {
  AMBIENT: 'ambient',
  MEDIA: 'media',
  VOICE: 'voice',
});

export const AudioDecoder = defineConstants('flash.media::AudioDecoder', {
  DOLBY_DIGITAL: 'DolbyDigital',
  DOLBY_DIGITAL_PLUS: 'DolbyDigitalPlus',
  DTS: 'DTS',
  DTS_EXPRESS: 'DTSExpress',
  DTS_HD_HIGH_RESOLUTION_AUDIO: 'DTSHDHighResolutionAudio',
  DTS_HD_MASTER_AUDIO: 'DTSHDMasterAudio',
});

export function scanHardware(): void {}
register(scanHardware, 'flash.media::scanHardware');
