import type { XMLList } from './XMLList';

const QUERIES = ['attribute', 'attributes', 'child', 'children', 'comments', 'descendants', 'elements', 'text'];

/** Gives a class `child__String(name)` and the like: what a query finds, as one text. */
export function defineQueryTexts(prototype: object): void {
  for (const query of QUERIES)
    Object.defineProperty(prototype, `${query}__String`, {
      configurable: true,
      value(this: any, ...values: unknown[]): string {
        return (this[query](...values) as XMLList | null)?._children.join('') ?? '';
      },
    });
}
