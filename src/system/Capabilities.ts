import { as3 } from '../kernel/class';
import { build } from '../kernel/log';

/** Being written: what the device can do. */
export class Capabilities {
  static {
    as3(this, 'flash.system::Capabilities');
  }

  static readonly CONSTS = { platform: 'UNK', mobile: false, iOS: false, browser: '', chakra: false };

  static get isDebugger(): boolean {
    return build.debug;
  }

  static get screenResolutionX(): number {
    return globalThis.screen?.width ?? 0;
  }

  static get screenResolutionY(): number {
    return globalThis.screen?.height ?? 0;
  }

  static __getPixelAspectRatio(): number {
    return globalThis.devicePixelRatio || 1;
  }
}
