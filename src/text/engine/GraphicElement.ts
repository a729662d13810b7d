import { DisplayObject } from '../../display/DisplayObject';
import type { EventDispatcher } from '../../events/EventDispatcher';
import { addAccessors } from '../../kernel/accessors';
import { as3, type Accessor } from '../../kernel/class';
import { native, version } from '../../kernel/metaTags';
import { strict } from '../../kernel/types';
import { ContentElement } from './ContentElement';
import type { ElementFormat } from './ElementFormat';

/** A display object that stands on the line like a character, in a box of the given size. */
export class GraphicElement extends ContentElement {
  static {
    as3(this, 'flash.text.engine::GraphicElement', {
      final: true,
      meta: [native('GraphicElementObject', 'GraphicElementClass'), version('10')],
    });
    addAccessors(this);
  }

  private _graphic: DisplayObject | null = null;
  protected _elementWidth: number = 15;
  protected _elementHeight: number = 15;

  constructor(
    graphic: DisplayObject | null = null,
    elementWidth: number = 15,
    elementHeight: number = 15,
    elementFormat: ElementFormat | null = null,
    eventMirror: EventDispatcher | null = null,
    textRotation: string | null = 'rotate0',
  ) {
    super(elementFormat, eventMirror, textRotation);
    this.elementWidth = elementWidth;
    this.elementHeight = elementHeight;
    this.graphic = graphic;
    this._rawText = String.fromCharCode(ContentElement.GRAPHIC_ELEMENT);
    this._text = '';
  }

  get graphic(): DisplayObject | null {
    return this._graphic;
  }
  set graphic(value: DisplayObject | null) {
    this._graphic = strict(value, DisplayObject);
  }

  declare elementWidth: Accessor<number>;
  declare elementHeight: Accessor<number>;

  toString(): string {
    return '[object GraphicElement]';
  }
}
