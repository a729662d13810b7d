import type { Rectangle } from '../core/geom/Rectangle';
import type { VectorCompositionAttributeRange } from '../core/vector/vectors';
import { as3interface } from '../kernel/class';

/** A text that input methods write into. Text fields need none: the page's hidden input does it for them. */
export interface IIMEClient {
  readonly compositionStartIndex: int;
  readonly compositionEndIndex: int;
  readonly verticalTextLayout: boolean;
  readonly selectionAnchorIndex: int;
  readonly selectionActiveIndex: int;
  updateComposition(
    text: string,
    attributes: InstanceType<typeof VectorCompositionAttributeRange>,
    compositionStartIndex: int,
    compositionEndIndex: int,
  ): void;
  confirmComposition(text?: string | null, preserveSelection?: boolean): void;
  getTextBounds(startIndex: int, endIndex: int): Rectangle;
  selectRange(anchorIndex: int, activeIndex: int): void;
  getTextInRange(startIndex: int, endIndex: int): string;
}
export const IIMEClient = as3interface<IIMEClient>('flash.text.ime::IIMEClient');
