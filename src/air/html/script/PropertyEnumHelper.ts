/*
 * Lets a loop walk a list of names collected when the loop begins. Index 0 collects them afresh
 * through one closure, and later steps only read that list, while values are fetched one by one
 * through the other closure.
 */
import { as3 } from '../../../kernel/class';
import { tag } from '../../../kernel/metaTags';

/** Goes through the properties of a script's value. The first has the index 1, the second 3, and so on; 0 begins and ends. */
export class PropertyEnumHelper {
  static {
    as3(this, 'flash.html.script::PropertyEnumHelper', { meta: [tag('native', { construct: 'native' })] });
  }

  private m_propertyNames: unknown[] | null = null;

  constructor(
    private readonly m_enumPropertiesClosure: (add: (name: unknown) => void) => void,
    private readonly m_getPropertyClosure: (name: string | null) => any,
  ) {}

  nextNameIndex(index: int): int {
    let next = 0;
    if (index === 0) {
      const names: unknown[] = (this.m_propertyNames = []);
      try {
        this.m_enumPropertiesClosure(name => names.push(name));
      } catch {
        // Names collected before the error are dropped too.
        this.m_propertyNames = null;
      }
    } else next = (index >> 1) + 1;
    // With three names, index 3 leads to place 2 and gives 5; index 5 leads to place 3, past the
    // end, and gives 0.
    return next < (this.m_propertyNames?.length ?? 0) ? 2 * next + 1 : 0;
  }

  nextName(index: int): string | null {
    const name = this.m_propertyNames?.[index >> 1];
    return typeof name === 'string' ? name : null;
  }

  nextValue(index: int): any {
    const hasName = this.m_propertyNames !== null && index >> 1 in this.m_propertyNames;
    return hasName ? this.m_getPropertyClosure(this.nextName(index)) : undefined;
  }
}
