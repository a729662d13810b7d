import { as3 } from '../../../kernel/class';
import { IDynamicPropertyOutput } from './IDynamicPropertyOutput';

/** Exists for scripts that name it; writes nothing. */
export class DynamicPropertyOutput implements IDynamicPropertyOutput {
  static {
    as3(this, 'flash.net::DynamicPropertyOutput', { implements: [IDynamicPropertyOutput] });
  }

  writeDynamicProperty(name: string, value: any): void {}
}
