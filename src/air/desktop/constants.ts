/*
 * Registers three sets of named strings under their flash.desktop names. The last is marked final,
 * and its members NOTIFICATION and OPEN_URL carry an api tag of their own, '685'.
 */
import { defineConstants } from '../../kernel/constants';
import { api } from '../../kernel/metaTags';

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
  { final: true, memberMeta: { NOTIFICATION: [api('685')], OPEN_URL: [api('685')] } },
);
