import { as3interface } from '../../kernel/class';
import type { DisplayClass } from '../instance/kinds';
import type { SWF } from '../SWF';
import type { SWFData } from '../SWFData';
import type { SWFTimelineContainer } from '../SWFTimelineContainer';
import type { TagJPEGTables } from './TagDefineBits';

/** A tag of a movie: an object that reads, writes and prints itself. */
export interface ITag {
  /** The tag's code. */
  readonly type: uint;
  readonly name: string;
  /** The first version of the format that knows the tag. */
  readonly version: uint;
  /** Which generation of its family the tag is, from 1. Records within it differ by it. */
  readonly level: uint;
  /** The movie that the tag stands in. */
  root?: SWF | null;
  /** Reads the body, `length` bytes from the position on. */
  parse(data: SWFData, length: uint, version: uint, async?: boolean): void;
  /** Writes the whole tag. */
  publish(data: SWFData, version: uint): void;
  toString(indent?: uint, flags?: uint): string;
  /**
   * @internal What the tag does to the timeline that it stands in, when a movie is read. Without it, a definition goes into the
   * dictionary, and any other tag is just kept.
   */
  __process?(timeline: SWFTimelineContainer, index: uint): void;
  /** @internal The instance class that shows the character. Unset where nothing does. */
  readonly __shownAs?: DisplayClass;
}
export const ITag = as3interface<ITag>('flash.__native.format.swf.tags::ITag');

/** A tag that defines a character. */
export interface IDefinitionTag extends ITag {
  /** Unset where a tag belongs to the character of another tag. */
  characterId?: uint;
  clone(): IDefinitionTag;
}
export const IDefinitionTag = as3interface<IDefinitionTag>('flash.__native.format.swf.tags::IDefinitionTag', ITag);

/** A tag with a picture. */
export interface IDefinitionBitsTag extends IDefinitionTag {
  /** The tables that the movie's JPEG pictures share. Other formats have no such member. */
  jpegTablesTag?: TagJPEGTables | null;
  /** Gives 1. One of the callbacks may come before it returns. */
  decode(onComplete?: ((event: any) => void) | null, onError?: ((event: any) => void) | null): int;
}
export const IDefinitionBitsTag = as3interface<IDefinitionBitsTag>(
  'flash.__native.format.swf.tags::IDefinitionBitsTag',
  IDefinitionTag,
);

/** A tag that builds frames. */
export interface IDisplayListTag extends ITag {}
export const IDisplayListTag = as3interface<IDisplayListTag>('flash.__native.format.swf.tags::IDisplayListTag', ITag);
