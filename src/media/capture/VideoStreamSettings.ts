import { as3 } from '../../kernel/class';
import { defineConstants } from '../../kernel/constants';
import { ArgumentError, Error, TypeError } from '../../kernel/errors';
import { defineSurface } from '../../kernel/surface';
import { as } from '../../kernel/types';
import { VideoCodec } from '../VideoCodec';

/** How a video would be sent. */
export const VideoStreamSettings = defineSurface('flash.media::VideoStreamSettings', Object, {
  methods: {
    setKeyFrameInterval: ['void', 'int'],
    setMode: ['void', 'int', 'int', 'Number'],
    setQuality: ['void', 'int', 'int'],
  },
  accessors: {
    bandwidth: 'readonly int',
    codec: 'readonly String',
    fps: 'readonly Number',
    height: 'readonly int',
    keyFrameInterval: 'readonly int',
    quality: 'readonly int',
    width: 'readonly int',
  },
});

export const H264Level = defineConstants(
  'flash.media::H264Level',
  {
    LEVEL_1: '1',
    LEVEL_1B: '1b',
    LEVEL_1_1: '1.1',
    LEVEL_1_2: '1.2',
    LEVEL_1_3: '1.3',
    LEVEL_2: '2',
    LEVEL_2_1: '2.1',
    LEVEL_2_2: '2.2',
    LEVEL_3: '3',
    LEVEL_3_1: '3.1',
    LEVEL_3_2: '3.2',
    LEVEL_4: '4',
    LEVEL_4_1: '4.1',
    LEVEL_4_2: '4.2',
    LEVEL_5: '5',
    LEVEL_5_1: '5.1',
  },
  { final: true },
);

export const H264Profile = defineConstants(
  'flash.media::H264Profile',
  { BASELINE: 'baseline', MAIN: 'main' },
  { final: true },
);

const isOneOf = (constants: object, value: string): boolean => (Object.values(constants) as string[]).includes(value);

export class H264VideoStreamSettings extends VideoStreamSettings {
  static {
    as3(this, 'flash.media::H264VideoStreamSettings');
    Object.defineProperty(this.prototype, 'codec', { configurable: true, get: () => VideoCodec.H264AVC });
  }

  private m_profile: string = H264Profile.BASELINE;
  private m_level: string = H264Level.LEVEL_2_1;

  get profile(): string {
    return this.m_profile;
  }

  get level(): string {
    return this.m_level;
  }

  /** Keeps both as they are written: only their names may have capitals. */
  setProfileLevel(profile: string, level: string): void {
    const [newProfile, newLevel] = [as(profile, String), as(level, String)];
    if (newProfile === null) Error.throwError(TypeError, 1009);
    if (!isOneOf(H264Profile, newProfile.toLowerCase())) Error.throwError(ArgumentError, 2008, 'profile');
    if (newLevel === null) Error.throwError(TypeError, 1009);
    if (!isOneOf(H264Level, newLevel.toLowerCase())) Error.throwError(ArgumentError, 2008, 'level');
    this.m_profile = newProfile;
    this.m_level = newLevel;
  }
}
