import { defineConstants } from '../../kernel/constants';

export const ActionScriptVersion = defineConstants(
  'flash.display::ActionScriptVersion',
  {
    ACTIONSCRIPT2: 2,
    ACTIONSCRIPT3: 3,
  },
  { final: true, type: 'uint' },
);
