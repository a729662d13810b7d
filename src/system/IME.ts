import { as3 } from '../kernel/class';

/** The page's own input methods need no help, so movies get none to steer. */
export class IME {
  static {
    as3(this, 'flash.system::IME', { final: true });
  }

  static enabled: boolean = false;
  static conversionMode: string | null = null;

  static get isSupported(): boolean {
    return false;
  }

  static compositionAbandoned(): void {}

  static compositionSelectionChanged(start: int, end: int): void {}

  static doConversion(): void {}

  static setCompositionString(composition: string): void {}
}
