import { defineConstants } from '../kernel/constants';

export const NetStreamPlayTransitions = defineConstants('flash.net::NetStreamPlayTransitions', {
  APPEND: 'append',
  RESET: 'reset',
  SWITCH: 'switch',
  SWAP: 'swap',
  STOP: 'stop',
  RESUME: 'resume',
  APPEND_AND_WAIT: 'appendAndWait',
});
