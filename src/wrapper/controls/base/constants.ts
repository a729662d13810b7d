import { defineConstants } from '../../../kernel/constants';

/** What a button looks like. */
export const ButtonsState = defineConstants('com.quillfenlab.constants.base::ButtonsState', {
  BUTTON_UP: 'up',
  BUTTON_DOWN: 'down',
  BUTTON_DISABLED: 'disabled',
  /** A stick or wheel is on its way. */
  BUTTON_CANGED: 'canged',
});

/** The buttons inside a control. */
export const ButtonsType = defineConstants('com.quillfenlab.constants.base::ButtonsType', {
  AROWS_UP: 'up',
  AROWS_DOWN: 'down',
  AROWS_LEFT: 'left',
  AROWS_RIGHT: 'right',
  PEDAL_GAS: 'gas',
  PEDAL_BRAKE: 'brake',
  SINGLE_BUTTON: 'singleButton',
});
