import { defineConstants } from '../../kernel/constants';

export const StageDisplayState = defineConstants(
  'flash.display::StageDisplayState',
  {
    FULL_SCREEN: 'fullScreen',
    FULL_SCREEN_INTERACTIVE: 'fullScreenInteractive',
    NORMAL: 'normal',
  },
  { final: true },
);
