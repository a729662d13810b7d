/*
 * Takes colours apart into channels from 0 to 1, mixes two of them and writes them as text. Mixing
 * reads each channel with the same methods that callers use, and packs the results again.
 */
import { as3 } from '../../kernel/class';

const hex = (value: uint, digits: uint): string => (value >>> 0).toString(16).padStart(digits, '0');

/** Colours as movies hold them: 0xAARRGGBB. */
export class ColorUtils {
  static {
    as3(this, 'flash.__native.format.swf.utils::ColorUtils');
  }

  static alpha(this: void, color: uint): number {
    return (color >>> 24) / 255;
  }

  static rgb(this: void, color: uint): uint {
    return color & 0xffffff;
  }

  static r(this: void, color: uint): number {
    return ((color >>> 16) & 255) / 255;
  }

  static g(this: void, color: uint): number {
    return ((color >>> 8) & 255) / 255;
  }

  static b(this: void, color: uint): number {
    return (color & 255) / 255;
  }

  /** The colour between two: the first at ratio 0, the second at ratio 1. */
  static interpolate(this: void, color1: uint, color2: uint, ratio: number): uint {
    // These work without their class because none of them uses `this`.
    const { r, g, b, alpha } = ColorUtils;
    const at = (channel: (color: uint) => number): uint => {
      const start = channel(color1);
      // Cuts off the fraction: from 0 to 1 at ratio 0.5 gives 127.5, so 127.
      return (255 * (start + (channel(color2) - start) * ratio)) >>> 0;
    };
    // An alpha from 128 up sets the sign bit when shifted; the last shift makes the number
    // unsigned again.
    return (at(b) | (at(g) << 8) | (at(r) << 16) | (at(alpha) << 24)) >>> 0;
  }

  static rgbToString(this: void, color: uint): string {
    return `#${hex(color & 0xffffff, 6)}`;
  }

  /**
   * 0x80FF0000 becomes "#ff0000(80)".
   */
  static rgbaToString(this: void, color: uint): string {
    return `#${hex(color & 0xffffff, 6)}(${hex(color >>> 24, 2)})`;
  }

  /**
   * 0x80FF0000 becomes "#(80)ff0000".
   */
  static argbToString(this: void, color: uint): string {
    return `#(${hex(color >>> 24, 2)})${hex(color & 0xffffff, 6)}`;
  }
}
