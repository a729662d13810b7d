import { declares } from '../../kernel/class';
import { Error } from '../../kernel/errors';
import type { Part } from '../layout';
import type { SWFData } from '../SWFData';
import { DescribedTag } from './Tag';

/** A tag whose outlines are read when somebody draws, prints or writes them: most of a movie is never shown. */
export class ShapeTag extends DescribedTag {
  static {
    declares(this);
  }

  declare _tagContentLength: uint;
  /** The movie, and where the outlines begin and end there. */
  declare private _swfData: SWFData | null;
  declare private _swfDataPosition: uint;
  declare private _swfDataEnd: uint;

  constructor(contentLength: uint = 0) {
    super();
    this._tagContentLength = contentLength;
    this._swfData = null;
    this._swfDataPosition = 0;
    this._swfDataEnd = 0;
  }

  clone(): this {
    throw new Error('Not implemented yet.');
  }

  /** @internal Passes over the outlines. */
  __defer(data: SWFData): void {
    this._swfData = data;
    this._swfDataPosition = data.position;
    this._swfDataEnd = data.tagEnd;
    data.position = data.tagEnd;
  }

  /** @internal Reads the outlines if they aren't there yet. */
  __load(): void {
    const data = this._swfData;
    if (!data || this.__isLoaded()) return;
    data.readAt(this._swfDataPosition, this._swfDataEnd, () => this.__readOutlines(data));
  }

  // What the two families do each in their own way

  /** @internal */
  __isLoaded(): boolean {
    return true;
  }
  /** @internal */
  __readOutlines(data: SWFData): void {}
  /** @internal */
  __writeOutlines(data: SWFData): void {}
}

/** The outlines, as the last part of a description. */
export const outlines: Part<unknown> = {
  read: (tag: ShapeTag, data) => tag.__defer(data),
  write(tag: ShapeTag, data) {
    tag.__load();
    tag.__writeOutlines(data);
  },
  members: [],
};
