import { defineConstants } from '../kernel/constants';

export const ImageDecodingPolicy = defineConstants('flash.system::ImageDecodingPolicy', {
  ON_DEMAND: 'onDemand',
  ON_LOAD: 'onLoad',
});

export const WorkerState = defineConstants('flash.system::WorkerState', {
  NEW: 'new',
  RUNNING: 'running',
  TERMINATED: 'terminated',
});

export const MessageChannelState = defineConstants('flash.system::MessageChannelState', {
  OPEN: 'open',
  CLOSING: 'closing',
  CLOSED: 'closed',
});

export const TouchscreenType = defineConstants(
  'flash.system::TouchscreenType',
  { FINGER: 'finger', STYLUS: 'stylus', NONE: 'none' },
  { final: true },
);
