import { as3 } from '../../kernel/class';
import { Capabilities } from '../../system/Capabilities';
import type { TextField } from '../../text/TextField';

/** What stands on keys that show no single letter. */
const labels: Record<uint, string> = {
  8: '<-', 9: 'TAB', 13: 'ENTER', 16: 'SHIFT', 17: 'CTRL', 19: 'PAUSE', 20: 'CAPS', 27: 'ESC', 32: 'SPACE',
  33: 'PUP', 34: 'PDWN', 35: 'END', 36: 'HOME', 45: 'INS', 46: 'DEL',
  106: 'NUM*', 107: 'NUM+', 109: 'NUM-', 110: 'NUM.', 111: 'NUM/', 144: 'NUM', 145: 'SCRLK',
  186: ';:', 187: '=+', 188: ',', 189: '-_', 190: '.', 191: '/', 192: '`~', 219: '[{', 220: '\\|', 221: ']}', 222: '"\'',
}; // prettier-ignore

export class Utils {
  static {
    as3(this, 'com.quillfenlab.utils::Utils');
  }

  private static textField: TextField | null = null;

  /** What is written on a key; nothing for those without a name, such as the arrows. */
  static codeToStr(keyCode: uint): string {
    const code = keyCode >>> 0;
    if ((code >= 65 && code <= 90) || (code >= 48 && code <= 57)) return String.fromCharCode(code);
    if (code >= 112 && code <= 123) return `F${code - 111}`;
    if (code >= 96 && code <= 105) return `NUM${code - 96}`;
    return labels[code] ?? '';
  }

  /** Touch controls are shown, and work, on phones and tablets only. */
  static isMobile(): boolean {
    return Capabilities.isMobile;
  }

  /** Where `log` writes; null for nowhere. */
  static setLog(textField: TextField | null): void {
    this.textField = textField;
  }

  static log(text: string): void {
    this.textField?.appendText(`${text}\n`);
  }
}
