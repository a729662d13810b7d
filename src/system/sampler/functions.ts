/** The functions of the packages `flash.sampler` and `flash.profiler`. Nothing is sampled; only `getSize` has an answer. */
import { register, type Fn } from '../../kernel/class';
import { TypeError } from '../../kernel/errors';
import { defineSurface } from '../../kernel/surface';
import { coerce } from '../../kernel/types';
import { getSize } from './getSize';

/** Answers the same for every member of an object. */
const ofMember =
  (answer: unknown): Fn =>
  (object: unknown, name: unknown) => {
    coerce(name, 'QName');
    return answer;
  };
const nothing = (): void => {};
const none = (): null => null;

const sampler: Record<string, Fn> = {
  clearSamples: nothing,
  getGetterInvocationCount: ofMember(0),
  getInvocationCount: ofMember(0),
  getLexicalScopes: none,
  getMasterString: none,
  getMemberNames: none,
  getSampleCount: () => 0,
  getSamples: none,
  getSavedThis: none,
  getSetterInvocationCount: ofMember(0),
  getSize: (value: unknown) => getSize(value),
  isGetterSetter: ofMember(false),
  pauseSampling: nothing,
  sampleInternalAllocs: nothing,
  setSamplerCallback: () => {
    throw new TypeError('There is no sampler that could call back.');
  },
  startSampling: nothing,
  stopSampling: nothing,
};
// A function has one name only, so each gets its own.
for (const [name, run] of Object.entries(sampler))
  register((...values: unknown[]) => run(...values) as unknown, `flash.sampler::${name}`);
for (const name of ['profile', 'showRedrawRegions']) register(() => {}, `flash.profiler::${name}`);

export const Telemetry = defineSurface('flash.profiler::Telemetry', Object, {
  static: {
    accessors: { spanMarker: 'readonly Number', connected: 'readonly Boolean' },
    methods: {
      sendMetric: ['void', 'String', '*'],
      sendSpanMetric: ['void', 'String', 'Number', '*?'],
      registerCommandHandler: ['Boolean', 'String', 'Function'],
      unregisterCommandHandler: ['Boolean', 'String'],
    },
  },
});
