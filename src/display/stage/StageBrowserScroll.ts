import { defineConstants } from '../../kernel/constants';

/** Whether wheel, touches, arrows and the space bar scroll the page: always, where nothing on the stage takes them, or never. */
export const StageBrowserScroll = defineConstants(
  'flash.display::StageBrowserScroll',
  {
    NORMAL: 'normal',
    INTERACTIVE_ONLY: 'interactiveOnly',
    DISABLED: 'disabled',
  },
  { final: true },
);
