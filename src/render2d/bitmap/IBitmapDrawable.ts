import { as3interface } from '../../kernel/class';

/** What a bitmap can draw: display objects and bitmaps. */
// eslint-disable-next-line typescript/no-empty-object-type
export interface IBitmapDrawable {}
export const IBitmapDrawable = as3interface<IBitmapDrawable>('flash.display::IBitmapDrawable');
