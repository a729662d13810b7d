import { DisplayObject } from '../display/DisplayObject';
import { as3 } from '../kernel/class';
import { ArgumentError, Error } from '../kernel/errors';
import { StaticTextInternal } from './StaticTextInternal';

/** A text that never changes. Only movies make them. */
export class StaticText extends DisplayObject {
  static {
    as3(this, 'flash.text::StaticText');
  }

  declare readonly __internal: StaticTextInternal;

  constructor() {
    super();
    if (!('presetTag' in this)) Error.throwError(ArgumentError, 2012, 'StaticText$');
  }

  override __createInternal(): StaticTextInternal {
    return new StaticTextInternal(this);
  }

  get text(): string | null {
    return this.__internal.__text;
  }

  override toString(): string {
    return '[object StaticText]';
  }
}
