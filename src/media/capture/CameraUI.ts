import { ErrorEvent } from '../../events/loading/ErrorEvent';
import { EventDispatcher } from '../../events/EventDispatcher';
import { Timer } from '../../events/timers/Timer';
import { TimerEvent } from '../../events/timers/TimerEvent';
import { as3, closure } from '../../kernel/class';
import { defineConstants } from '../../kernel/constants';
import { ArgumentError, Error } from '../../kernel/errors';
import { api, native, sends, tag } from '../../kernel/metaTags';
import { surface } from '../../kernel/surface';
import { as } from '../../kernel/types';

export const MediaType = defineConstants(
  'flash.media::MediaType',
  { IMAGE: 'image', VIDEO: 'video' },
  { final: true, tags: [api('669')] },
);

/** The device's own screen for taking pictures. */
export class CameraUI extends surface(EventDispatcher, {
  missing: { requestPermission: ['void'] },
  hooks: { internalLaunch: ['void', 'String'] },
  hidden: ['handleUnavailableFeature', 'fireUnavailableError'],
  static: { empty: { isSupported: 'readonly Boolean', permissionStatus: 'readonly String' } },
}) {
  static {
    as3(this, 'flash.media::CameraUI', {
      meta: [
        api('669'),
        native('CameraUIObject', 'CameraUIClass'),
        sends('cancel', 'Event'),
        sends('error', 'ErrorEvent'),
        sends('permissionStatus', 'PermissionEvent'),
        sends('complete', 'MediaEvent'),
      ],
      memberMeta: {
        requestPermission: [api('719')],
        permissionStatus: [api('719')],
        handleUnavailableFeature: [tag('cppcall', {})],
      },
    });
  }

  private static readonly kInvalidParamError: uint = 2004;
  private static readonly kFeatureNotAvailableError: uint = 2014;

  private errorTimer: Timer | null = null;

  constructor() {
    super();
  }

  launch(requestedMediaType: string): void {
    const type = as(requestedMediaType, String);
    if (type !== MediaType.IMAGE && type !== MediaType.VIDEO)
      Error.throwError(ArgumentError, CameraUI.kInvalidParamError);
    this.internalLaunch(type);
  }

  /** @internal For a device that finds out too late that it can't. */
  handleUnavailableFeature(): void {
    if (!this.errorTimer) {
      this.errorTimer = new Timer(20, 1);
      this.errorTimer.addEventListener(TimerEvent.TIMER, closure(this, 'fireUnavailableError'));
    }
    this.errorTimer.reset();
    this.errorTimer.start();
  }

  /** @internal */
  fireUnavailableError(event: TimerEvent): void {
    this.dispatchEvent(
      new ErrorEvent(ErrorEvent.ERROR, false, false, 'unavailable', CameraUI.kFeatureNotAvailableError),
    );
  }
}
