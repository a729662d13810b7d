/** Being written: the root of the display tree. */
export class Stage {}
