/*
 * Stands for the running application in three matters. Listeners for invocations get earlier
 * events replayed from queuedEvents, each listener by itself and after its registration has
 * returned. Presence is worked out from the time of the last input in the document, checked by a
 * timer that lives as long as somebody listens for the idle event. Questions about file types are
 * answered from the application descriptor, and the native hooks are asked once an extension has
 * been found there.
 */
import type { XML } from '../../core/xml/XML';
import type { XMLList } from '../../core/xml/XMLList';
import { Event } from '../../events/Event';
import { EventDispatcher } from '../../events/EventDispatcher';
import { Timer } from '../../events/timers/Timer';
import { TimerEvent } from '../../events/timers/TimerEvent';
import { as3, closure, type Fn } from '../../kernel/class';
import { getTimer } from '../../kernel/clock';
import { ArgumentError, Error } from '../../kernel/errors';
import { scheduler } from '../../kernel/scheduler';
import { surface } from '../../kernel/surface';
import { as } from '../../kernel/types';

const kInvalidParamError = 2004;
/** How often to look whether an idle player is back, in milliseconds. */
const IDLE_CHECK_MS = 500;

const inputs = ['pointerdown', 'pointermove', 'keydown', 'wheel'];
const iconSizes = [16, 32, 48, 128];

/**
 * Compares local names, so the namespace of the descriptor doesn't matter.
 */
const elementsNamed = (node: XML | XMLList, name: string): XML[] =>
  (node.children().__iterator(true) as XML[]).filter(child => child.localName() === name);
/**
 * Gives an empty string where there is no such element; the texts of several are joined without a
 * separator.
 */
const textOf = (node: XML, name: string): string => elementsNamed(node, name).map(String).join('');

/** The application as the system sees it: why it was called, and whether somebody is there. */
export class NativeApplication extends surface(EventDispatcher, {
  accessors: { supportsDefaultApplication: 'readonly Boolean', applicationDescriptor: 'readonly XML' },
  methods: { exit: ['void', 'int?'] },
  hooks: {
    _hasBundleIdentifier: ['Boolean'],
    _isSetAsDefaultApplication: ['Boolean', 'String', 'String', 'String'],
    _getDefaultApplication: ['String', 'String'],
    _removeAsDefaultApplication: ['void', 'String', 'String', 'String', 'Array'],
  },
  static: {
    accessors: {
      supportsMenu: 'readonly Boolean',
      supportsDockIcon: 'readonly Boolean',
      supportsSystemTrayIcon: 'readonly Boolean',
    },
  },
}) {
  static {
    as3(this, 'flash.desktop::NativeApplication', { lazy: { nativeApplication: () => new NativeApplication() } });
  }

  declare static readonly nativeApplication: NativeApplication;

  /** @internal Why the application was called so far, for listeners that come later. */
  readonly queuedEvents: Event[] = [];
  /** @internal */
  inDispatchInvokeEvent = false;
  /**
   * Exists just while nPresenceListeners is above zero.
   */
  private presenceChangeTimer: Timer | null = null;
  private nPresenceListeners: int = 0;
  private nPresenceIdleThreshold: int = 300;
  private bPresenceUserIsIdle = false;
  /**
   * The creation of the object counts as the first input, so nobody is idle from the start.
   */
  private lastInput = getTimer();

  constructor() {
    super();
    const note = (): void => void (this.lastInput = getTimer());
    // Capturing lets this see inputs whose propagation is stopped further down, and passive
    // promises the browser not to cancel them, so scrolling needn't wait. Without a document there
    // is nothing to listen to.
    for (const type of inputs) globalThis.document?.addEventListener(type, note, { capture: true, passive: true });
  }

  get runtimeVersion(): string {
    return '33.1';
  }

  /** Seconds without input after which nobody counts as there. */
  get idleThreshold(): int {
    return this.nPresenceIdleThreshold;
  }
  set idleThreshold(value: int) {
    // A timer that is already running keeps its delay; the new threshold counts from the next
    // check on.
    this.nPresenceIdleThreshold = value | 0;
  }

  get timeSinceLastUserInput(): int {
    // Whole seconds, rounded down: 2999 ms without input still give 2.
    return Math.floor((getTimer() - this.lastInput) / 1000);
  }

  // --- Listeners -----------------------------------------------------------------------------------------------------

  override addEventListener(
    type: string,
    listener: Fn,
    useCapture: boolean = false,
    priority: int = 0,
    useWeakReference: boolean = false,
  ): void {
    const name = as(type, String)!;
    if (name === 'invoke' || name === 'browserInvoke') {
      // Copied now because the replay runs later: events that join the queue in between aren't
      // replayed to this listener.
      const events = this.queuedEvents.slice();
      scheduler.setTimeout(() => this.replay(events, name, listener, useCapture, priority, useWeakReference));
    } else if (name === Event.USER_IDLE) {
      if (!this.nPresenceListeners) this.watchPresence();
      this.nPresenceListeners++;
    }
    super.addEventListener(name, listener, useCapture, priority, useWeakReference);
  }

  override removeEventListener(type: string, listener: Fn, useCapture: boolean = false): void {
    // The count is tested before it is lowered, so it can't fall below zero. The last removal
    // stops the timer.
    if (type === Event.USER_IDLE && this.nPresenceListeners && !--this.nPresenceListeners) {
      this.presenceChangeTimer?.stop();
      this.presenceChangeTimer = null;
    }
    super.removeEventListener(type, listener, useCapture);
  }

  /** Tells a new listener alone what has happened before it came. */
  private replay(events: readonly Event[], ...listening: Parameters<EventDispatcher['addEventListener']>): void {
    // A dispatcher of its own keeps the other listeners from hearing old events twice, while the
    // events still name the application as their target. All queued events go through it, but the
    // listener is registered for one type and hears that type alone.
    const dispatcher = new EventDispatcher(this);
    dispatcher.addEventListener(...listening);
    for (const event of events) {
      this.inDispatchInvokeEvent = true;
      try {
        dispatcher.dispatchEvent(event);
      } finally {
        // Cleared even if dispatching throws, so the flag can't stay set after a replay.
        this.inDispatchInvokeEvent = false;
      }
    }
  }

  private watchPresence(): void {
    // The threshold is in seconds and the timer in milliseconds: 300 gives a first check after
    // 300000 ms.
    const timer = new Timer(1000 * this.idleThreshold);
    timer.addEventListener(TimerEvent.TIMER, closure(this, 'onCheckForPresenceChange'));
    timer.start();
    this.presenceChangeTimer = timer;
  }

  /** @internal Looks again when the time without input would run out, and often while nobody is there. */
  onCheckForPresenceChange(event: TimerEvent): void {
    // Both are read once, so the state and the next delay rest on the same moment even if
    // listeners take long.
    const { idleThreshold, timeSinceLastUserInput } = this;
    const isIdle = timeSinceLastUserInput >= idleThreshold;
    // Sends an event on a change alone; the frequent checks of an idle player stay silent.
    if (isIdle !== this.bPresenceUserIsIdle) {
      this.bPresenceUserIsIdle = isIdle;
      this.dispatchEvent(new Event(isIdle ? Event.USER_IDLE : Event.USER_PRESENT));
    }
    // With a threshold of 300 and the last input 120 seconds ago, the next check comes in 180000
    // ms. While somebody is there the difference is at least one second, so the delay can't reach
    // zero.
    const next = isIdle ? IDLE_CHECK_MS : 1000 * (idleThreshold - timeSinceLastUserInput);
    // A listener that has just been called may have removed itself, and with the last one the timer goes.
    if (this.presenceChangeTimer) this.presenceChangeTimer.delay = next;
  }

  // --- Types of files ------------------------------------------------------------------------------------------------

  private fileType(extension: string): XML {
    // Without a descriptor the list is empty, and every extension ends in the error below.
    const types = this.applicationDescriptor
      ? elementsNamed(this.applicationDescriptor, 'fileTypes').flatMap(
          list => list.children().__iterator(true) as XML[],
        )
      : [];
    // Only the descriptor's side is put in lower case, so the extension has to arrive that way:
    // 'TXT' would not match an entry 'txt'. The first match wins.
    return (
      types.find(type => textOf(type, 'extension').toLowerCase() === extension) ??
      Error.throwError(ArgumentError, kInvalidParamError)
    );
  }

  /** @internal */
  verifyKnownExtension(extension: string): void {
    const text = as(extension, String) ?? '';
    // Refused whatever the descriptor lists.
    if (text.toLowerCase() === 'air') Error.throwError(ArgumentError, kInvalidParamError);
    // Called for its error alone; the type it finds isn't needed.
    this.fileType(text);
  }

  /** @internal The paths of a type's icons, from the smallest to the largest. */
  getKnownExtensionIcons(extension: string): string[] {
    const [icon] = elementsNamed(this.fileType(extension), 'icon');
    // There are four entries in the order of iconSizes, with an empty string for each size that is
    // missing. A type with just a 32-pixel icon gives an empty string, the path and two more empty
    // strings.
    return iconSizes.map(size => (icon ? textOf(icon, `image${size}x${size}`) : ''));
  }

  isSetAsDefaultApplication(extension: string): boolean {
    // This test comes first, so where default applications aren't supported even an unknown
    // extension gives false and no error.
    if (!this.supportsDefaultApplication || !this.applicationDescriptor) return false;
    const text = (as(extension, String) ?? '').toLowerCase();
    this.verifyKnownExtension(text);
    const path = this.applicationPath;
    // With a bundle identifier the system answers for this application directly. Otherwise it
    // names the current default, whose path is compared with this one regardless of case; if it
    // names none, the answer is false.
    if (this._hasBundleIdentifier())
      return this._isSetAsDefaultApplication(path, text, textOf(this.fileType(text), 'name'));
    return this._getDefaultApplication(text)?.toLocaleLowerCase() === path.toLocaleLowerCase();
  }

  removeAsDefaultApplication(extension: string): void {
    if (!this.supportsDefaultApplication || !this.applicationDescriptor) return;
    const text = (as(extension, String) ?? '').toLowerCase();
    this.verifyKnownExtension(text);
    // Leaves the setting alone if another application is the default.
    if (!this.isSetAsDefaultApplication(text)) return;
    const type = this.fileType(text);
    const icons = this.getKnownExtensionIcons(text);
    this._removeAsDefaultApplication(text, textOf(type, 'name'), textOf(type, 'contentType'), icons);
  }

  private get applicationPath(): string {
    return globalThis.location?.href ?? '';
  }
}
