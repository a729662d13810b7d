/*
 * Puts an interface of media types over a Clipboard, which keeps AIR format names. Types are
 * translated on the way in and back again in the types list; a type without a counterpart goes
 * through under its own name. setData also checks that the data fits its type before storing it.
 * For drags the object further holds the allowed actions, as NativeDragOptions that effectAllowed
 * reads and writes as one word, and the chosen action in dropEffect.
 */
import { as3, definitionOf, type Class } from '../../kernel/class';
import { TypeError } from '../../kernel/errors';
import { api, tag } from '../../kernel/metaTags';
import { as, is, strict } from '../../kernel/types';
import { BitmapData } from '../../render2d/bitmap/BitmapData';
import { Clipboard } from './Clipboard';
import { ClipboardFormats } from './ClipboardFormats';
import { NativeDragActions, NativeDragOptions } from './nativeDrag';

const TEXT_TYPE = 'text/plain';
const HTML_TYPE = 'text/html';
const URI_LIST_TYPE = 'text/uri-list';
const BITMAP_TYPE = 'image/x-vnd.adobe.air.bitmap';
const FILE_LIST_TYPE = 'application/x-vnd.adobe.air.file-list';

const formats = new Map<string | null, string>([
  [TEXT_TYPE, ClipboardFormats.TEXT_FORMAT],
  [HTML_TYPE, ClipboardFormats.HTML_FORMAT],
  [URI_LIST_TYPE, ClipboardFormats.URL_FORMAT],
  [BITMAP_TYPE, ClipboardFormats.BITMAP_FORMAT],
  [FILE_LIST_TYPE, ClipboardFormats.FILE_LIST_FORMAT],
]);
/**
 * The same table turned round, so a pair added to formats works in both directions. The formats
 * must stay distinct, or a later pair would replace an earlier one here.
 */
const types = new Map([...formats].map(([type, format]) => [format as string | null, type]));

/** By the bits of what is allowed: 1 to copy, 2 to move, 4 to link. */
const dropEffectNames = ['none', 'copy', 'move', 'copyMove', 'link', 'copyLink', 'linkMove', 'all'];

/** A clipboard as scripts of web pages see it, by the media types of its contents, and what becomes of a drag. */
export class JSClipboard {
  static {
    as3(this, 'flash.desktop::JSClipboard', { meta: [tag('native', { construct: 'native' }), api('661')] });
  }

  private readonly _writable: boolean;
  private readonly _forDragging: boolean;
  private readonly _clipboard: Clipboard;
  private _dragOptions: NativeDragOptions | null = null;
  private _dropAction: string | null = null;
  private _propagationStopped = false;

  constructor(
    writable: boolean,
    forDragging: boolean,
    clipboard: Clipboard | null = null,
    dragOptions: NativeDragOptions | null = null,
  ) {
    this._writable = !!writable;
    this._forDragging = !!forDragging;
    this._clipboard = strict(clipboard, Clipboard) ?? new Clipboard();
    // Checked even when this isn't for dragging, although the value is then dropped.
    const options = strict(dragOptions, NativeDragOptions);
    // Outside a drag both fields stay null: effectAllowed then reads as 'all' and dropEffect as
    // null.
    if (!this._forDragging) return;
    this._dragOptions = options ?? new NativeDragOptions();
    this._dropAction = NativeDragActions.NONE;
  }

  /** The addresses of a list, without its comments. */
  static urisFromURIList(list: string): string[] {
    // CRLF counts as one line break because \r\n? is tried first. Blank lines go too, but the
    // lines that are kept aren't trimmed.
    return list.split(/\r\n?|\n/).filter(line => line.trim() && !line.startsWith('#'));
  }

  get types(): (string | null)[] {
    return this._clipboard.formats.map(format => types.get(format) ?? format);
  }

  get dropEffect(): string | null {
    return this._dropAction;
  }
  set dropEffect(value: string | null) {
    const action = as(value, String);
    // Unknown actions are ignored without an error, as is any value outside a drag.
    if (this._forDragging && (Object.values(NativeDragActions) as unknown[]).includes(action))
      this._dropAction = action;
  }

  get effectAllowed(): string {
    const options = this._dragOptions;
    if (!options) return 'all';
    // Each flag becomes one bit of the index. Copy and link without move give 1 | 0 | 4 = 5, which
    // is 'copyLink'.
    return dropEffectNames[+options.allowCopy | (+options.allowMove << 1) | (+options.allowLink << 2)]!;
  }
  set effectAllowed(value: string) {
    // The index in the list is the mask itself, so the order of dropEffectNames must not change.
    // 'linkMove' is at 6: bit 1 is clear, bits 2 and 4 are set, so moving and linking are allowed
    // and copying isn't. An unknown word gives -1 and changes nothing.
    const mask = dropEffectNames.indexOf(value);
    if (!this._writable || mask < 0) return;
    const options = (this._dragOptions ??= new NativeDragOptions());
    options.allowCopy = !!(mask & 1);
    options.allowMove = !!(mask & 2);
    options.allowLink = !!(mask & 4);
  }

  get propagationStopped(): boolean {
    return this._propagationStopped;
  }
  set propagationStopped(value: boolean) {
    this._propagationStopped = !!value;
  }

  get dragOptions(): NativeDragOptions | null {
    return this._dragOptions;
  }
  set dragOptions(value: NativeDragOptions | null) {
    this._dragOptions = strict(value, NativeDragOptions);
  }

  get clipboard(): Clipboard {
    return this._clipboard;
  }

  getData(type: string): any {
    return this._clipboard.getData(this.formatOf(type));
  }

  /** False where nothing is stored: the clipboard can't be written to, or a list doesn't have exactly one address. */
  setData(type: string, data: any): boolean {
    // Comes before the checks of the data, so a clipboard that can't be written to gives false
    // even for data of the wrong type.
    if (!this._writable) return false;
    const name = as(type, String);
    let value = data;
    switch (name) {
      case TEXT_TYPE:
      case HTML_TYPE:
      case URI_LIST_TYPE:
        if (!is(data, String)) throw new TypeError(`Data for ${name} must be of type String`);
        if (name === URI_LIST_TYPE) {
          const uris = JSClipboard.urisFromURIList(data);
          // The URL format holds a single address. A comment line and one address pass, and the
          // address alone is stored; two addresses or none are refused.
          if (uris.length !== 1) return false;
          value = uris[0];
        }
        break;
      case BITMAP_TYPE:
        if (!is(data, BitmapData)) throw new TypeError(`Data for ${name} must be of type flash.display.BitmapData`);
        break;
      case FILE_LIST_TYPE:
        // Types that aren't listed in this switch skip the checks and are stored as they come.
        value = this.filesOf(data, name);
    }
    this._clipboard.setData(this.formatOf(name!), value);
    return true;
  }

  clearData(type: string): void {
    if (this._writable) this._clipboard.clearData(this.formatOf(type));
  }

  clearAllData(): void {
    this._clipboard.clear();
  }

  private formatOf(type: string): string {
    // A type outside the table serves as its own format name, which lets scripts store and find
    // data of their own types.
    return formats.get(as(type, String)) ?? type;
  }

  private filesOf(data: any, type: string): unknown[] {
    // Looked up by name at the time of the call. If the class isn't defined, every list is refused
    // below.
    const File = definitionOf<Class>('flash.filesystem::File');
    // Object() turns null and undefined into an empty object, so they end in the TypeError below
    // and not in a failing property call. Other objects count as lists if they have a length of
    // their own.
    const isList = Array.isArray(data) || Object.prototype.hasOwnProperty.call(Object(data), 'length');
    // A real array is passed on itself and not copied; something merely like an array becomes a
    // new one. An empty array passes the test below, since every() holds for no elements.
    const files: unknown[] = isList ? (Array.isArray(data) ? data : Array.from(data as ArrayLike<unknown>)) : [];
    if (!isList || !File || !files.every(file => is(file, File)))
      throw new TypeError(`Data for ${type} must be an array containing objects of type flash.filesystem.File`);
    return files;
  }
}
