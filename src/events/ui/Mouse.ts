import { Base64 } from '../../core/utils/text/Base64';
import { as3 } from '../../kernel/class';
import { client } from '../../kernel/client';
import { current } from '../../kernel/current';
import { ArgumentError, Error } from '../../kernel/errors';
import { tag } from '../../kernel/metaTags';
import { as, strict } from '../../kernel/types';
import { PNGEncoderOptions } from '../../render2d/bitmap/encoderOptions';
import { ContextMenu } from './ContextMenu';
import { MouseCursor } from './MouseCursor';
import { MouseCursorData } from './MouseCursorData';

/** The page's cursor: what the stage wants for the object under the pointer, else what the program has chosen. */
export class Mouse {
  static {
    as3(this, 'flash.ui::Mouse', {
      final: true,
      meta: [tag('native', { methods: 'auto', cls: 'MouseClass', construct: 'none', gc: 'exact' })],
    });
  }

  private static sCursorShowed = true;
  private static sCursor: string = MouseCursor.AUTO;
  private static sSystemCursor: string | null = null;
  private static readonly sCursorData = new Map<string, MouseCursorData>();
  /** The page's text for each registered cursor. */
  private static readonly sCursorDataStyle = new Map<string, string>();

  static get supportsCursor(): boolean {
    return true;
  }

  static get supportsNativeCursor(): boolean {
    return Mouse.supportsCursor;
  }

  static get cursor(): string {
    return Mouse.sCursor;
  }
  static set cursor(value) {
    const name = as(value, String)!;
    if (!MouseCursor.isValid(name) && !Mouse.sCursorData.has(name)) Error.throwError(ArgumentError, 2008, 'cursor');
    Mouse.sCursor = name;
    Mouse.__applyCursorStyle();
  }

  /** The stage's choice for the object under the pointer; null for none. */
  static get systemCursor(): string | null {
    return Mouse.sSystemCursor;
  }
  static set systemCursor(value) {
    Mouse.sSystemCursor = as(value, String);
    Mouse.__applyCursorStyle();
  }

  static hide(): void {
    Mouse.sCursorShowed = false;
    Mouse.__applyCursorStyle();
  }

  static show(): void {
    Mouse.sCursorShowed = true;
    Mouse.__applyCursorStyle();
  }

  /** Makes a bitmap available as `cursor`, also in place of a built-in one. */
  static registerCursor(name: string, cursor: MouseCursorData): void {
    const key = as(name, String)!;
    const frame = strict(cursor, MouseCursorData)?.data?.[0];
    const file = frame?.encode(frame.rect, new PNGEncoderOptions());
    if (!file) Error.throwError(ArgumentError, 2004);
    cursor.base64 = Base64.encode(file);
    Mouse.sCursorData.set(key, cursor);
    Mouse.sCursorDataStyle.set(key, `url(data:image/png;base64,${cursor.base64}),auto`);
  }

  static unregisterCursor(name: string): void {
    const key = as(name, String)!;
    Mouse.sCursorData.delete(key);
    Mouse.sCursorDataStyle.delete(key);
  }

  /** @internal Runs for most movements of the pointer, and writes to the page only what is new. */
  static __applyCursorStyle(): void {
    const isHidden = !Mouse.sCursorShowed && !current.stage?.__isMouseDisabled();
    const cursor = isHidden ? 'none' : Mouse.pageCursor(Mouse.sSystemCursor || Mouse.sCursor);
    const style = globalThis.document?.body?.style;
    if (style && style.cursor !== cursor) style.cursor = cursor;
  }

  private static pageCursor(name: string): string {
    if (ContextMenu.isOpened) return 'auto';
    const own = client.chakra ? undefined : Mouse.sCursorDataStyle.get(name);
    return own ?? (MouseCursor.isValid(name) ? MouseCursor.toCSS(name) : 'auto');
  }
}
