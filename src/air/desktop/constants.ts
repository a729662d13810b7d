import { defineConstants } from '../../kernel/constants';

export const NotificationType = defineConstants('flash.desktop::NotificationType', {
  INFORMATIONAL: 'informational',
  CRITICAL: 'critical',
});

export const SystemIdleMode = defineConstants('flash.desktop::SystemIdleMode', {
  NORMAL: 'normal',
  KEEP_AWAKE: 'keepAwake',
});

/** Why an application was called. */
export const InvokeEventReason = defineConstants(
  'flash.desktop::InvokeEventReason',
  { LOGIN: 'login', NOTIFICATION: 'notification', OPEN_URL: 'openUrl', STANDARD: 'standard' },
  { final: true },
);
