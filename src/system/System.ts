/*
 * Reports memory, copies text to the clipboard and takes XML trees apart. The memory getters go
 * through `memory`, which asks the browser anew each time, so two readings can differ. Methods
 * such as `pause`, `exit` and `gc` have empty bodies.
 */
import { XML } from '../core/xml/XML';
import { as3 } from '../kernel/class';
import { copyToSystem } from '../kernel/clipboard';
import { trace } from '../kernel/log';
import { as, strict } from '../kernel/types';

interface HeapFigures {
  jsHeapSizeLimit: number;
  totalJSHeapSize: number;
  usedJSHeapSize: number;
}
/**
 * Stands in where the browser tells nothing, so that the getters give 0 instead of failing.
 */
const NOTHING: HeapFigures = { jsHeapSizeLimit: 0, totalJSHeapSize: 0, usedJSHeapSize: 0 };

export class System {
  static {
    as3(this, 'flash.system::System', { final: true });
  }

  /** @internal What the script engine tells of its memory. Only Chrome's does. */
  static get memory(): HeapFigures {
    const { jsHeapSizeLimit, totalJSHeapSize, usedJSHeapSize } =
      (performance as { memory?: HeapFigures }).memory ?? NOTHING;
    return { jsHeapSizeLimit, totalJSHeapSize, usedJSHeapSize };
  }

  static get ime(): null {
    return null;
  }

  static get totalMemory(): uint {
    // `>>> 0` wraps the figure to 32 bits, so 4 GiB and 5 bytes read as 5. `totalMemoryNumber`
    // keeps the whole figure.
    return System.totalMemoryNumber >>> 0;
  }

  static get totalMemoryNumber(): number {
    return System.memory.totalJSHeapSize;
  }

  static get freeMemory(): number {
    return Math.max(0, System.memory.jsHeapSizeLimit - System.totalMemoryNumber);
  }

  static get privateMemory(): number {
    return System.memory.usedJSHeapSize;
  }

  /** Texts are always Unicode. */
  static get useCodePage(): boolean {
    return false;
  }
  static set useCodePage(value) {}

  static setClipboard(string: string): void {
    try {
      // Null is copied as an empty text. A refusal and a throw both end as a line in the log, so
      // the caller learns nothing of them.
      const isCopied = copyToSystem(as(string, String) ?? '');
      trace(`Copying text command was ${isCopied ? 'successful' : 'unsuccessful'}`);
    } catch {
      trace('Oops, unable to copy');
    }
  }

  static pause(): void {}

  static resume(): void {}

  static exit(code: uint): void {}

  static gc(): void {}

  static pauseForGCIfCollectionImminent(imminence: number = 0.75): void {}

  /** Takes a tree apart that is needed no more. */
  static disposeXML(node: XML): void {
    strict(node, XML)?.__dispose();
  }
}
