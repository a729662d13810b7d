/*
 * Walks a parsed JSON value depth first and lets the reviver replace what it finds. `walk` and
 * `__revive` call each other: the first answers for a value after its members are done, the second
 * stores that answer in the holder. The answer for the outermost value is only returned, so the
 * caller must take it from there.
 */
import { as3, type Fn } from '../../kernel/class';
import { keysOf } from '../../kernel/iteration';
import { as } from '../../kernel/types';
import { setMember } from './amf/serialMembers';

/** Applies the reviver of a JSON parse: each value, innermost first, becomes what the reviver answers for it. */
export class Walker {
  static {
    as3(this, 'Walker', { fields: { reviver: null! } });
  }

  reviver: Fn;

  constructor(reviver: Fn) {
    this.reviver = reviver;
  }

  walk(holder: any, key: any): any {
    const name = as(key, String)!;
    const value: unknown = holder[name];
    if (Array.isArray(value)) {
      // The length is taken once, so elements that the reviver appends are not visited.
      const { length } = value;
      for (let i = 0; i < length; i++) this.__revive(value, String(i));
    } else if (typeof value === 'object' && value !== null) {
      for (const member of keysOf(value)) {
        if (!Object.prototype.hasOwnProperty.call(value, member)) break;
        this.__revive(value, member);
      }
    }
    return this.reviver.call(holder, name, value);
  }

  private __revive(holder: object, key: string): void {
    const answer: unknown = this.walk(holder, key);
    // In an array this leaves a hole; the later elements keep their indexes.
    if (answer === undefined) delete (holder as Record<string, unknown>)[key];
    else setMember(holder, key, answer);
  }
}
