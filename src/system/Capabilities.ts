/** Being written: what the device can do. */
export class Capabilities {
  static readonly CONSTS = { mobile: false, browser: '', chakra: false };

  static get isDebugger(): boolean {
    return false;
  }

  static __getPixelAspectRatio(): number {
    return globalThis.devicePixelRatio || 1;
  }
}
