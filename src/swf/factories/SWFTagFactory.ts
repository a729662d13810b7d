import { as3, as3interface } from '../../kernel/class';
import type { ITag } from '../tags/ITag';

export interface ISWFTagFactory {
  create(code: uint, contentLength: uint): ITag;
}
export const ISWFTagFactory = as3interface<ISWFTagFactory>('flash.__native.format.swf.factories::ISWFTagFactory');

type TagType = new (contentLength: uint) => ITag;

/** Makes empty tags. The classes register themselves; `tags/all.ts` loads them. */
export class SWFTagFactory implements ISWFTagFactory {
  static {
    as3(this, 'flash.__native.format.swf.factories::SWFTagFactory', { implements: [ISWFTagFactory] });
  }

  /** Classes by the code of the tag. */
  static readonly sTypeToClass: (TagType | undefined)[] = [];
  /** @internal What stands for codes without a class; made with the code. */
  static __unknown: TagType;

  create(code: uint, contentLength: uint): ITag {
    const type = SWFTagFactory.sTypeToClass[code];
    return type ? new type(contentLength) : new SWFTagFactory.__unknown(code);
  }
}
