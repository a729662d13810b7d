/** Nothing can be installed from a page, nor can the player be updated. */
import { Event } from '../events/Event';
import { EventDispatcher } from '../events/EventDispatcher';
import { IOErrorEvent } from '../events/loading/IOErrorEvent';
import { ProductManager } from '../events/ProductManager';
import { as3, closure } from '../kernel/class';
import { defineConstants } from '../kernel/constants';
import { sends } from '../kernel/metaTags';
import { defineSurface } from '../kernel/surface';

/**
 * These are signatures without bodies, yet arguments are still converted to the declared types.
 * stringsDigest given an XML answers null, while iconDigest('a') throws because a string does not
 * convert to a ByteArray.
 */
export const ApplicationInstaller = defineSurface(
  'flash.system::ApplicationInstaller',
  EventDispatcher,
  {
    methods: { install: ['void', 'String?'] },
    accessors: { isInstalled: 'readonly Boolean' },
    static: { methods: { stringsDigest: ['String', 'XML'], iconDigest: ['String', 'flash.utils::ByteArray'] } },
  },
  { final: true },
);

export const ApplicationInstallerMode = defineConstants(
  'flash.system::ApplicationInstallerMode',
  { INSTALL_ONLY: 'install_only', SHORTCUTS_ONLY: 'shortcuts_only', INSTALL_WITH_SHORTCUTS: 'install_with_shortcuts' },
  { final: true },
);

/**
 * Types that listeners of the updater hear as one ioError. The constructor subscribes to each of
 * them and the handler tests against the same list, so a type added here is covered in both
 * places.
 */
const failures = ['networkError', 'diskError', 'verifyError', 'error'];

/** Hands on what its product manager tells, which never has anything to do. */
export class SystemUpdater extends EventDispatcher {
  static {
    as3(this, 'flash.system::SystemUpdater', {
      meta: [
        sends('cancel', 'Event'),
        sends('complete', 'Event'),
        sends('securityError', 'SecurityErrorEvent'),
        sends('ioError', 'IOErrorEvent'),
        sends('progress', 'ProgressEvent'),
        sends('status', 'StatusEvent'),
        sends('open', 'Event'),
      ],
    });
  }

  /** @internal */
  readonly _pm = new ProductManager();

  constructor() {
    super();
    // The handler is looked up by its name as a string, so renaming the method means changing it
    // here too.
    for (const type of [Event.CANCEL, Event.COMPLETE, ...failures])
      this._pm.addEventListener(type, closure(this, 'onProductManagerEvent'));
  }

  /**
   * Starts nothing, so no event follows a call.
   */
  update(type: string): void {}

  cancel(): void {}

  /** @internal */
  onProductManagerEvent(event: Event): void {
    const failure = failures.includes(event.type);
    // A diskError goes out as a new ioError, with null in place of a text; a complete goes out as
    // a copy of itself.
    this.dispatchEvent(failure ? new IOErrorEvent(IOErrorEvent.IO_ERROR, false, false, null as never) : event.clone());
  }
}

export const SystemUpdaterType = defineConstants('flash.system::SystemUpdaterType', { SYSTEM: 'system' });
