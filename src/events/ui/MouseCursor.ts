import { as3 } from '../../kernel/class';
import { client } from '../../kernel/client';
import { version } from '../../kernel/metaTags';
import { as } from '../../kernel/types';

/** The page's names of the cursors that every system has. */
const pageNames = new Map([
  ['auto', 'auto'],
  ['arrow', 'default'],
  ['button', 'pointer'],
  ['hand', 'pointer'],
  ['ibeam', 'text'],
]);

export class MouseCursor {
  static {
    as3(this, 'flash.ui::MouseCursor', { final: true, meta: [version('10')] });
  }

  static readonly AUTO: string = 'auto';
  static readonly ARROW: string = 'arrow';
  static readonly BUTTON: string = 'button';
  static readonly HAND: string = 'hand';
  static readonly IBEAM: string = 'ibeam';

  static isValid(name: string): boolean {
    return pageNames.has(as(name, String)!);
  }

  /** The page's name of a cursor; other texts stay as they are. */
  static toCSS(name: string): string {
    const cursor = as(name, String)!;
    if (cursor === MouseCursor.HAND && client.browser === 'Firefox') return 'grab';
    return pageNames.get(cursor) ?? cursor;
  }
}
