import type { Quillfen } from '../face';
import type { Sdk } from '../Sdk';

/** Why the clone failed is reported by the clone. */
const withoutReason = (result: unknown): unknown =>
  result instanceof Promise ? result.catch(() => Promise.reject()) : result;

/** The same members, which the clone's answer for as soon as there is a clone. */
export function forwarding<T extends object>(sdk: Sdk, partOf: (clone: Quillfen) => object, local: T): T {
  const face = {} as T;
  for (const [name, member] of Object.entries(Object.getOwnPropertyDescriptors(local))) {
    const find = (): any => (sdk.clone ? partOf(sdk.clone) : local);
    if (typeof member.value === 'function') {
      const value = (...values: unknown[]): unknown => {
        const result = find()[name](...values) as unknown;
        return sdk.clone ? withoutReason(result) : result;
      };
      Object.defineProperty(face, name, { value, enumerable: true });
    } else Object.defineProperty(face, name, { get: () => find()[name] as unknown, enumerable: true });
  }
  return face;
}
