/** The tags that name characters and move them between movies. */
import { Loader } from '../../display/loading/Loader';
import { Event } from '../../events/Event';
import { IOErrorEvent } from '../../events/loading/IOErrorEvent';
import { SecurityErrorEvent } from '../../events/loading/SecurityErrorEvent';
import { absoluteURL } from '../../kernel/baseAddress';
import { of, text, ui16 } from '../codecs';
import { SWFAsset, SWFSymbol } from '../data/symbols';
import { listenOnce, type OnEnd } from '../listenOnce';
import { list, reserved, rest } from '../parts';
import type { SWF } from '../SWF';
import { SWFTimelineContainer } from '../SWFTimelineContainer';
import { printList } from './structureTags';
import { tag, tagClass } from './Tag';

/** Binds characters to classes; 0 is the main timeline. */
export class TagSymbolClass extends tag([list('symbols', ui16, of(SWFSymbol))]) {
  static {
    tagClass(this, 'SymbolClass', { code: 76, version: 9 });
  }

  __process(timeline: SWFTimelineContainer): void {
    timeline._symbols.push(...this.symbols);
  }

  __text(indent: uint, flags: uint): string {
    return printList('Symbols', this.symbols, indent);
  }
}

/** Gives characters names for other movies. */
export class TagExportAssets extends tag([list('assets', ui16, of(SWFAsset))]) {
  static {
    tagClass(this, 'ExportAssets', { code: 56, version: 5 });
  }

  __process(timeline: SWFTimelineContainer): void {
    timeline._assets.push(...this.assets);
  }

  __text(indent: uint, flags: uint): string {
    return printList('Assets', this.assets, indent);
  }
}

/** A name for a character, for authoring tools. */
export class TagNameCharacter extends tag([ui16('characterId'), rest('binaryData')]) {
  static {
    tagClass(this, 'NameCharacter', { code: 40, version: 3 });
  }

  __text(indent: uint, flags: uint): string {
    const { length } = this.binaryData;
    if (length === 0) return `ID: ${this.characterId}`;
    // The last byte ends the text.
    this.binaryData.position = 0;
    const name = this.binaryData.readUTFBytes(length - 1);
    this.binaryData.position = 0;
    return `ID: ${this.characterId}, Name: ${name}`;
  }
}

/** For each address what it imports, so that a circle is noticed before it is loaded over and over. */
const importsOf = new Map<string, Set<string>>();

/** True when the movie at one address gets, over others, to that at the other. */
function leadsTo(from: string, to: string, visited = new Set<string>()): boolean {
  if (from === to) return true;
  visited.add(from);
  for (const next of importsOf.get(from) ?? []) if (!visited.has(next) && leadsTo(next, to, visited)) return true;
  return false;
}

/** Characters of another movie, which is loaded for them. */
export class TagImportAssets extends tag([text('url'), list('symbols', ui16, of(SWFSymbol))]) {
  static {
    tagClass(this, 'ImportAssets', { code: 57, version: 5, initial: { _instance: null, _loader: null } });
  }

  declare _instance: SWF | null;
  declare _loader: Loader | null;

  __process(timeline: SWFTimelineContainer): void {
    if (SWFTimelineContainer.sDecodeImportData) timeline._tagsImportAssets.push(this);
  }

  /** The copy shares the records. */
  clone(): this {
    const copy = super.clone();
    copy.symbols = this.symbols.slice();
    return copy;
  }

  /** Gives 1 when a load was started. */
  decode(onComplete: OnEnd = null, onError: OnEnd = null): int {
    const { url } = this;
    if (!url) {
      onComplete?.();
      return 0;
    }
    // Movies know where they come from in absolute form.
    const importer = absoluteURL(this.root?.bytesURL ?? '');
    const imported = absoluteURL(url);
    if (leadsTo(imported, importer)) {
      onError?.(new IOErrorEvent(IOErrorEvent.IO_ERROR, false, false, `${url} imports itself over ${importer}.`));
      return 1;
    }
    if (!importsOf.has(importer)) importsOf.set(importer, new Set());
    importsOf.get(importer)!.add(imported);

    const loader = (this._loader = new Loader());
    listenOnce(
      loader.contentLoaderInfo,
      [Event.COMPLETE, IOErrorEvent.IO_ERROR, SecurityErrorEvent.SECURITY_ERROR],
      event => {
        const isComplete = event.type === Event.COMPLETE;
        if (isComplete) this._instance = loader._swf;
        this.__gc();
        (isComplete ? onComplete : onError)?.(event);
      },
    );
    loader.__loadSWFAsset(url);
    return 1;
  }

  /** The movie; null until it is loaded. */
  getInstance(): SWF | null {
    return this._instance;
  }

  /** @internal */
  __gc(): void {
    this._loader = null;
  }

  __text(indent: uint, flags: uint): string {
    return printList('Assets', this.symbols, indent);
  }
}

export class TagImportAssets2 extends tag(
  [text('url'), reserved(1, 0), list('symbols', ui16, of(SWFSymbol))],
  TagImportAssets,
) {
  static {
    tagClass(this, 'ImportAssets2', { code: 71, version: 8, level: 2 });
  }
}
