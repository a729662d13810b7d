import { as3 } from '../../kernel/class';
import { native } from '../../kernel/metaTags';

/** Exists for scripts that name it: there is no dialog that they could be in. */
export class XMLUI {
  static {
    as3(this, 'adobe.utils::XMLUI', { final: true, meta: [native(null, 'XMLUIClass', { construct: 'none' })] });
  }

  static getProperty(name: string): string | null {
    return null;
  }
  static setProperty(name: string, value: string): void {}
  static accept(): void {}
  static cancel(): void {}
}
