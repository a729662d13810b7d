/** The properties that a clip has from the game's code and from its timeline (named children), and not from the runtime. */
import type { TimelineClip } from './playsTimeline';

let internalNames: ReadonlySet<string> | undefined;

const isInternal = (clip: TimelineClip, name: string): boolean =>
  (internalNames ??= new Set((clip.constructor as unknown as InternalKeys).__internalKeys([]))).has(name);

/** The names of these properties. */
export const ownNames = (clip: TimelineClip): string[] => Object.keys(clip).filter(name => !isInternal(clip, name));

/** Whether the runtime has a member of that name, which therefore cannot hold a child. `prototype` is that of its own class. */
export const isReserved = (clip: TimelineClip, prototype: object, name: string): boolean =>
  name in prototype || isInternal(clip, name);

interface InternalKeys {
  __internalKeys(names: string[]): string[];
}

const guards = new Map<string, PropertyDescriptor>();

/** Wakes the clip, and then does what was asked for. */
function guardOf(name: string): PropertyDescriptor {
  const made: PropertyDescriptor & ThisType<TimelineClip & Record<string, unknown>> = {
    configurable: true,
    enumerable: true,
    get() {
      this.__restoreTimeline();
      return this[name];
    },
    set(value) {
      this.__restoreTimeline();
      (this as Record<string, unknown>)[name] = value;
    },
  };
  guards.set(name, made);
  return made;
}

/** Whoever reads or writes one of the properties wakes the clip. Answers their values. */
export function guardProperties(clip: TimelineClip): Map<string, unknown> {
  const values = new Map<string, unknown>();
  for (const name of ownNames(clip)) {
    values.set(name, (clip as unknown as Record<string, unknown>)[name]);
    Object.defineProperty(clip, name, guards.get(name) ?? guardOf(name));
  }
  return values;
}

export function releaseProperties(clip: TimelineClip, values: ReadonlyMap<string, unknown>): void {
  for (const [name, value] of values)
    Object.defineProperty(clip, name, { value, writable: true, enumerable: true, configurable: true });
}
