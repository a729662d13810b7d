/** Players of segmented streams, which play nothing. */
import { EventDispatcher } from '../../events/EventDispatcher';
import { as3 } from '../../kernel/class';
import { defineSurface, surface } from '../../kernel/surface';
import { strict } from '../../kernel/types';

const result = 'flash.media::AVResult';

export const AVSource = defineSurface('flash.media::AVSource', EventDispatcher, { methods: { dispose: ['void'] } });

export type AVSource = InstanceType<typeof AVSource>;

export const AVSegmentedSource = defineSurface(
  'flash.media::AVSegmentedSource',
  AVSource,
  {
    methods: {
      load: [result, 'String', 'String?', 'int?'],
      loadManifest: [result, 'String', 'int?', 'String?'],
      releaseManifest: [result, 'int'],
      setHoldAt: [result, 'Number'],
      insertByVirtualTime: ['flash.media::AVInsertionResult', 'Number', 'int', 'int?', 'Number?'],
      insertByLocalTime: ['flash.media::AVInsertionResult', 'int', 'Number', 'int', 'int?', 'Number?'],
      removeByVirtualTime: [result, 'Number', 'Number'],
      removeByLocalTime: [result, 'int', 'Number', 'Number', 'Boolean'],
      getTimeline: ['flash.media::AVTimeline'],
      selectTrack: [result, 'int', 'String', 'int'],
      selectTrackString: [result, 'int', 'String', 'String'],
      getPeriodInfo: ['flash.media::AVPeriodInfo', 'int'],
      getTrackCount: ['int', 'int', 'String'],
      getTrackInfo: ['flash.media::AVTrackInfo', 'int', 'String', 'int'],
      setABRParameters: [result, 'flash.media::AVABRParameters'],
      getABRProfileCount: ['int', 'int'],
      getABRProfileInfoAtIndex: ['flash.media::AVABRProfileInfo', 'int', 'int'],
      getCuePoint: ['flash.media::AVCuePoint', 'int', 'int'],
      setCuePointTags: [result, 'Array'],
      getSubscribedTag: ['flash.media::AVTagData', 'int', 'int'],
      setSubscribedTags: [result, 'Array'],
      setBandwidth: [result, 'int'],
      setPauseAtPeriodEnd: [result, 'int', 'int?'],
      clearPauseAtPeriodEnd: [result, 'int'],
    },
    accessors: {
      networkingParams: 'flash.media::AVNetworkingParams',
      useRedirectedUrl: 'writeonly Boolean',
      cookieHeader: 'writeonly String',
      masterUpdateInterval: 'writeonly int',
    },
  },
  {
    constants: {
      HLS: 'HLS',
      DASH: 'DASH',
      AUDIO: 'audio',
      AUDIO_PID: 'audiopid',
      AUDIO_DESCRIPTION: 'audiodescription',
      AUDIO_LANGUAGE: 'audiolanguage',
      VIDEO: 'video',
      VIDEO_DESCRIPTION: 'videodescription',
      DATA: 'data',
      DATA_DESCRIPTION: 'datadescription',
    },
  },
);

export class AVStream extends surface(EventDispatcher, {
  methods: {
    dispose: ['void'],
    step: [result, 'int'],
    pause: [result],
    resume: ['Boolean'],
    seek: [result, 'Number', 'Boolean?'],
    seekToLocalTime: [result, 'int', 'Number'],
    seekToLivePoint: [result],
    play: [result],
    setPlaySpeed: ['void', 'Number', 'Number'],
    fastForward: [result, 'Number'],
    rewind: [result, 'Number'],
    seekToKeyFrame: [result, 'Number', 'Boolean?'],
  },
  accessors: {
    backBufferLength: 'readonly Number',
    droppedFrames: 'readonly int',
    playState: 'readonly flash.media::AVPlayState',
    time: 'readonly Number',
    frameTime: 'readonly Number',
    currentFPS: 'readonly Number',
    bufferLength: 'readonly Number',
    volume: 'Number',
    decoderType: 'readonly String',
    renderType: 'readonly String',
    useHardwareDecoder: 'Boolean',
    captionsEnabled: 'Boolean',
    clientLivePoint: 'readonly Number',
    bufferTime: 'writeonly Number',
    initialBufferTime: 'writeonly Number',
    backBufferTime: 'writeonly Number',
    captionStyle: 'writeonly flash.media::AVCaptionStyle',
  },
}) {
  static {
    as3(this, 'flash.media::AVStream');
  }

  static readonly UNDEFINED = 'undefined';
  static readonly HARDWARE = 'hardware';
  /** Spelt so. */
  static readonly SOFTWARE = 'sofware';

  constructor(source: AVSource | null) {
    strict(source, AVSource);
    super();
  }
}
