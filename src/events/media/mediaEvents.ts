/** Events of streams, sound output, capture, shaders and video. Nothing here sends them; scripts name them. */
import type { ByteArray } from '../../core/utils/ByteArray';
import type { Vector } from '../../core/vector/vectors';
import { api, tag, version } from '../../kernel/metaTags';
import { object, type Conversion } from '../../kernel/propertyTypes';
import { defineEvent } from '../defineEvent';
import { Event } from '../Event';
import { AVPlayState } from './AVPlayState';
import { AVResult } from './AVResult';

/** A number that the event hands out as a new object of the class. */
const code = <T>(name: string, cls: new (code: int) => T): Conversion<T, int> => ({
  name,
  // `| 0` makes a 32-bit int first: 3.7 becomes 3, and undefined or NaN becomes 0. Because each
  // conversion makes a new object, two results for the same number are not identical; compare the
  // numbers inside them instead.
  convert: value => new cls((value as number) | 0),
});

/**
 * Unlike in `HTTPStatusEvent`, the headers default to null and not to a new array, so a listener
 * must check before it loops over them.
 */
export const AVHTTPStatusEvent = defineEvent('flash.events::AVHTTPStatusEvent', Event, {
  own: [
    ['status', 'int', 0, 'm_status', 'readonly'],
    ['responseURL', 'String', null, 'm_responseUrl'],
    ['responseHeaders', 'Array', null, 'm_responseHeaders'],
  ],
  shows: 'eventPhase status responseURL responseHeaders',
  constants: { AV_HTTP_RESPONSE_STATUS: 'avHttpResponseStatus' },
});
export type AVHTTPStatusEvent = InstanceType<typeof AVHTTPStatusEvent>;

/**
 * `type` repeats the value of `AV_MANIFEST_LOAD`; the two must stay equal, or listeners that use
 * the constant miss the event. The default of `result` is the plain number 0, which `code` turns
 * into an `AVResult` whose `result` is 0.
 */
export const AVManifestLoadEvent = defineEvent('flash.events::AVManifestLoadEvent', Event, {
  type: 'avManifestLoad',
  own: [
    ['result', code('flash.media::AVResult', AVResult), 0, 'm_result', 'readonly'],
    ['userData', 'int', 0, 'm_userData', 'readonly'],
    ['handle', 'int', 0, 'm_handle', 'readonly'],
    ['duration', 'Number', 0, 'm_duration', 'readonly'],
  ],
  clones: false,
  constants: { AV_MANIFEST_LOAD: 'avManifestLoad' },
  tags: [api('688')],
});
export type AVManifestLoadEvent = InstanceType<typeof AVManifestLoadEvent>;

/**
 * Only `AV_STATUS` equals the type above. A listener added for 'LoadComplete' would not hear an
 * event sent as 'avStatus'; such values are to be compared with a field of the event. The strings
 * cannot be derived from the names: `TRICKPLAY_ENDED` is 'TrickPlayEnded', with a capital P.
 */
export const AVStatusEvent = defineEvent('flash.events::AVStatusEvent', Event, {
  type: 'avStatus',
  own: [
    ['notificationType', 'String', '', 'm_notificationType', 'readonly'],
    ['result', code('flash.media::AVResult', AVResult), 0, 'm_result', 'readonly'],
    ['description', 'String', '', 'm_description', 'readonly'],
  ],
  clones: false,
  constants: {
    AV_STATUS: 'avStatus',
    LOAD_COMPLETE: 'LoadComplete',
    MANIFEST_UPDATE: 'ManifestUpdate',
    INSERTION_COMPLETE: 'InsertionComplete',
    ERROR: 'Error',
    WARNING: 'Warning',
    DIMENSION_CHANGE: 'DimensionChange',
    DECODER_TYPE: 'DecoderType',
    RENDER_TYPE: 'RenderType',
    SEEK_COMPLETE: 'SeekComplete',
    STEP_COMPLETE: 'StepComplete',
    STREAM_SWITCH: 'StreamSwitch',
    PLAY_STATE: 'PlayState',
    BUFFER_STATE: 'BufferState',
    TRICKPLAY_ENDED: 'TrickPlayEnded',
  },
  tags: [api('688')],
});
export type AVStatusEvent = InstanceType<typeof AVStatusEvent>;

/**
 * The constants mix a type string with two ints for `switchType`. As that field defaults to 0, an
 * event created without it reads as `ABR_SWITCH`.
 */
export const AVStreamSwitchEvent = defineEvent('flash.events::AVStreamSwitchEvent', Event, {
  type: 'avStreamSwitch',
  own: [
    ['time', 'Number', 0, 'm_time', 'readonly'],
    ['switchType', 'int', 0, 'm_switchType', 'readonly'],
    ['bitrate', 'int', 0, 'm_bitrate', 'readonly'],
    ['description', 'String', '', 'm_description', 'readonly'],
    ['userData', 'int', 0, 'm_userData', 'readonly'],
  ],
  clones: false,
  constants: { AV_STREAM_SWITCH: 'avStreamSwitch', ABR_SWITCH: 0, PERIOD_SWITCH: 1 },
});
export type AVStreamSwitchEvent = InstanceType<typeof AVStreamSwitchEvent>;

/**
 * `time` is kept in `m_dataTime`, which does not follow from the public name as the other fields
 * here do.
 */
export const AVDictionaryDataEvent = defineEvent('flash.events::AVDictionaryDataEvent', Event, {
  type: 'avDictionaryData',
  own: [
    ['dictionary', 'flash.utils::Dictionary', null, 'm_dictionary', 'readonly'],
    ['time', 'Number', 0, 'm_dataTime', 'readonly'],
  ],
  clones: false,
  constants: { AV_DICTIONARY_DATA: 'avDictionaryData' },
  tags: [api('692')],
});
export type AVDictionaryDataEvent = InstanceType<typeof AVDictionaryDataEvent>;

/**
 * `loadInfo` is null unless a dictionary is given, so check it before looking up a key.
 */
export const AVLoadInfoEvent = defineEvent('flash.events::AVLoadInfoEvent', Event, {
  type: 'avLoadInfo',
  own: [['loadInfo', 'flash.utils::Dictionary', null, 'm_loadInfo', 'readonly']],
  clones: false,
  constants: { AV_LOAD_INFO: 'avLoadInfo' },
  tags: [api('688')],
});
export type AVLoadInfoEvent = InstanceType<typeof AVLoadInfoEvent>;

/**
 * `userData` is an int with default 0, so a listener cannot tell a given 0 from a missing value.
 */
export const AVPauseAtPeriodEndEvent = defineEvent('flash.events::AVPauseAtPeriodEndEvent', Event, {
  type: 'avPauseAtPeriodEnd',
  own: [['userData', 'int', 0, 'm_userData', 'readonly']],
  clones: false,
  constants: { AV_PAUSE_AT_PERIOD_END: 'avPauseAtPeriodEnd' },
  tags: [api('688')],
});
export type AVPauseAtPeriodEndEvent = InstanceType<typeof AVPauseAtPeriodEndEvent>;

/**
 * The default 0 passes through `code` and gives an `AVPlayState` whose `state` is 0, which equals
 * `UNINITIALIZED`.
 */
export const AVPlayStateEvent = defineEvent('flash.events::AVPlayStateEvent', Event, {
  type: 'avPlayState',
  own: [['playState', code('flash.media::AVPlayState', AVPlayState), 0, 'm_playState', 'readonly']],
  clones: false,
  constants: { AV_PLAY_STATE: 'avPlayState' },
  tags: [api('688')],
});
export type AVPlayStateEvent = InstanceType<typeof AVPlayStateEvent>;

/**
 * No `type` entry fixes the type here, unlike in the events above whose names begin with AV and
 * that have one; the constant only offers the string.
 */
export const AudioOutputChangeEvent = defineEvent('flash.events::AudioOutputChangeEvent', Event, {
  own: [['reason', 'String', null, 'm_reason', 'readonly']],
  clones: false,
  constants: { AUDIO_OUTPUT_CHANGE: 'audioOutputChange' },
  tags: [api('724')],
});
export type AudioOutputChangeEvent = InstanceType<typeof AudioOutputChangeEvent>;

/**
 * One class serves two types, 'complete' and 'select', so a listener added for both must look at
 * the event's type to tell them apart.
 */
export const MediaEvent = defineEvent('flash.events::MediaEvent', Event, {
  own: [['data', 'flash.media::MediaPromise', null, 'm_data', 'readonly']],
  shows: 'data',
  constants: { COMPLETE: 'complete', SELECT: 'select' },
  tags: [api('669')],
});
export type MediaEvent = InstanceType<typeof MediaEvent>;

/**
 * Neither field is readonly, so both can be assigned after the event is made. `position` is a
 * Number and can count past the int range.
 */
export const SampleDataEvent = defineEvent('flash.events::SampleDataEvent', Event, {
  own: [
    ['position', 'Number', 0],
    ['data', object<ByteArray>('flash.utils::ByteArray'), null],
  ],
  shows: 'eventPhase position data',
  constants: { SAMPLE_DATA: 'sampleData' },
});
export type SampleDataEvent = InstanceType<typeof SampleDataEvent>;

/**
 * The three results are independent and default to null; test which one is set before using it.
 * `Vector$Number` is the run-time name of the class that TypeScript sees as `Vector<number>`.
 */
export const ShaderEvent = defineEvent('flash.events::ShaderEvent', Event, {
  own: [
    ['bitmapData', 'flash.display::BitmapData', null, '_bitmapData'],
    ['byteArray', object<ByteArray>('flash.utils::ByteArray'), null, '_byteArray'],
    ['vector', object<Vector<number>>('__AS3__.vec::Vector$Number'), null, '_vector'],
  ],
  shows: 'eventPhase bitmapData byteArray vector',
  constants: { COMPLETE: 'complete' },
});
export type ShaderEvent = InstanceType<typeof ShaderEvent>;

/**
 * `availability` is readonly, whereas `reason`, listed under `more`, has no such mark and can be
 * assigned later.
 */
export const StageVideoAvailabilityEvent = defineEvent('flash.events::StageVideoAvailabilityEvent', Event, {
  own: [['availability', 'String', null, 'm_availability', 'readonly']],
  more: [['reason', 'String', null]],
  clones: false,
  constants: { STAGE_VIDEO_AVAILABILITY: 'stageVideoAvailability' },
  tags: [api('670')],
});
export type StageVideoAvailabilityEvent = InstanceType<typeof StageVideoAvailabilityEvent>;

/**
 * `StageVideoEvent` and `VideoEvent` share this object, so an edit changes the constants of both.
 * `as const` keeps the literal types; without it each value would widen to string.
 */
const renderStates = {
  RENDER_STATE: 'renderState',
  RENDER_STATUS_UNAVAILABLE: 'unavailable',
  RENDER_STATUS_SOFTWARE: 'software',
  RENDER_STATUS_ACCELERATED: 'accelerated',
} as const;
/**
 * Returns a list because `memberTags` takes one per constant: 'SOFTWARE' gives a single tag whose
 * replacement is `flash.media.VideoStatus.SOFTWARE`.
 */
const replacedBy = (name: string) => [
  tag('Deprecated', { replacement: `flash.media.VideoStatus.${name}`, since: 'Flash Player 10.2, AIR 3' }),
];

/**
 * Three of the four shared constants are tagged as deprecated. `RENDER_STATE` is not, since it
 * names the event type and not a status.
 */
export const StageVideoEvent = defineEvent('flash.events::StageVideoEvent', Event, {
  own: [
    ['status', 'String', null, 'm_status', 'readonly'],
    ['colorSpace', 'String', null, 'm_colorSpace', 'readonly'],
  ],
  more: [['codecInfo', 'String', null]],
  clones: false,
  constants: renderStates,
  tags: [version('10.1')],
  memberTags: {
    RENDER_STATUS_UNAVAILABLE: replacedBy('UNAVAILABLE'),
    RENDER_STATUS_SOFTWARE: replacedBy('SOFTWARE'),
    RENDER_STATUS_ACCELERATED: replacedBy('ACCELERATED'),
  },
});
export type StageVideoEvent = InstanceType<typeof StageVideoEvent>;

/**
 * Uses the same constants as above but without `memberTags`, so none is marked deprecated on this
 * class. It has no `colorSpace` either.
 */
export const VideoEvent = defineEvent('flash.events::VideoEvent', Event, {
  own: [['status', 'String', null, 'm_status', 'readonly']],
  more: [['codecInfo', 'String', null]],
  clones: false,
  constants: renderStates,
  tags: [api('670')],
});
export type VideoEvent = InstanceType<typeof VideoEvent>;

/**
 * Only the event type is offered as a constant, so the status strings have to be taken from
 * elsewhere. Its fields are kept under a plain underscore, not `m_`.
 */
export const VideoTextureEvent = defineEvent('flash.events::VideoTextureEvent', Event, {
  own: [
    ['status', 'String', null, '_status', 'readonly'],
    ['colorSpace', 'String', null, '_colorSpace', 'readonly'],
  ],
  more: [['codecInfo', 'String', null]],
  clones: false,
  constants: { RENDER_STATE: 'renderState' },
});
export type VideoTextureEvent = InstanceType<typeof VideoTextureEvent>;
