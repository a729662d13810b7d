import { as3 } from '../../../kernel/class';
import type { ColorTransform } from '../../geom/ColorTransform';

const SYSTEM_COLORS = [
  'ActiveBorder',
  'ActiveCaption',
  'AppWorkspace',
  'Background',
  'ButtonFace',
  'ButtonHighlight',
  'ButtonShadow',
  'ButtonText',
  'CaptionText',
  'GrayText',
  'Highlight',
  'HighlightText',
  'InactiveBorder',
  'InactiveCaption',
  'InactiveCaptionText',
  'InfoBackground',
  'InfoText',
  'Menu',
  'MenuText',
  'Scrollbar',
  'ThreeDDarkShadow',
  'ThreeDFace',
  'ThreeDHighlight',
  'ThreeDLightShadow',
  'ThreeDShadow',
  'Window',
  'WindowFrame',
  'WindowText',
] as const;

const REGEXP_RGB = /rgb *\( *([0-9]{1,3}) *, *([0-9]{1,3}) *, *([0-9]{1,3}) *\)/;

/** Lets the page resolve colour names. */
let swatch: HTMLElement | undefined;

/** A channel through its multiplier and offset, as a whole number from 0 to 255. */
const tint = (value: number, multiplier: number, offset: number): uint =>
  Math.max(0, Math.min(255, value * multiplier + offset)) | 0;

class Colors {
  static {
    as3(this, 'flash.__native.utils::CSSColor', {
      constants: Object.fromEntries(SYSTEM_COLORS.map(name => [name, name])),
    });
  }

  /** The colour that the page shows for a name; 0 for a name that it doesn't know and for colours that shine through. */
  static keywordToHex(name: string): uint {
    swatch ??= document.body.appendChild(document.createElement('div'));
    // An unknown name leaves the style as it is, so the one before must go first.
    swatch.style.backgroundColor = '';
    swatch.style.backgroundColor = name;
    return Colors.stringToHex(getComputedStyle(swatch).backgroundColor);
  }

  /** "rgb(255, 128, 0)", anywhere in the text. */
  static stringToHex(text: string): uint {
    const [, r, g, b] = REGEXP_RGB.exec(text) ?? [];
    return r === undefined ? 0 : (+r << 16) | (+g! << 8) | +b!;
  }

  /** "#FF8800", "0xFF8800" or "ff8800"; the digits are hexadecimal in any case. */
  static numberStringToHex(text: string): uint {
    const digits = text.replace('#', '');
    return Number(digits.includes('0x') ? digits : `0x${digits}`) >>> 0;
  }

  static hexToString(rgb: uint, alpha: number = 1, colorTransform: ColorTransform | null = null): string {
    let r = (rgb >> 16) & 255;
    let g = (rgb >> 8) & 255;
    let b = rgb & 255;
    let a = alpha;
    if (colorTransform) {
      r = tint(r, colorTransform.redMultiplier, colorTransform.redOffset);
      g = tint(g, colorTransform.greenMultiplier, colorTransform.greenOffset);
      b = tint(b, colorTransform.blueMultiplier, colorTransform.blueOffset);
      a = a * colorTransform.alphaMultiplier + colorTransform.alphaOffset;
    }
    return a === 1 ? `rgb(${r},${g},${b})` : `rgba(${r},${g},${b},${a})`;
  }

  /** For colours that carry their alpha in the highest byte. */
  static hexToStringSimple(argb: uint): string {
    return `rgba(${(argb >> 16) & 255},${(argb >> 8) & 255},${argb & 255},${(argb >>> 24) / 255})`;
  }
}

/** Turns colour numbers into the colour texts of the page and back; it also names the system colours. */
export const CSSColor = Colors as typeof Colors & { readonly [N in (typeof SYSTEM_COLORS)[number]]: N };
