import type { EventDispatcher } from '../../events/EventDispatcher';
import { as3 } from '../../kernel/class';
import type { ContentElement } from './ContentElement';

/** The characters of an element that has an event mirror, or of one within a group that has one. */
export class LineMirrorRange {
  static {
    as3(this, 'flash.__native.text.engine::LineMirrorRange');
  }

  constructor(
    readonly _content: ContentElement,
    readonly _eventMirror: EventDispatcher,
    readonly _elementBegin: uint,
    readonly _elementEnd: uint,
  ) {}
}
