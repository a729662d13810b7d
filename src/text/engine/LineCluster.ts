import type { Matrix } from '../../core/geom/Matrix';
import type { Place } from '../../display/internal/Place';
import { as3 } from '../../kernel/class';
import type { WebGLContext2D } from '../../render2d/WebGLContext2D';
import { tag, type LineElement } from './LineElement';

/** What lines are made of: a character, with the marks that stand on it, or a picture. */
export class LineCluster {
  static {
    as3(this, 'flash.__native.text.engine::LineCluster');
  }

  /** Blanks and tabs. */
  static readonly _CHAR_SPACE: uint = 0;
  static readonly _CHAR_WORD: uint = 1;
  static readonly _CHAR_CR: uint = 2;
  static readonly _CHAR_LF: uint = 3;
  static readonly _CHAR_SLASH: uint = 4;

  readonly _element: LineElement;
  /** From where the line begins. */
  _x: number = 0;
  _width: number = 0;
  /** The width before the line was justified. */
  _unjustWidth: number = 0;
  _kernAdvance: number = 0;
  _ascent: number = 0;
  _descent: number = 0;
  /** A word begins here. */
  _wBOnLeft: boolean = false;
  /** A word ends here. */
  _wBOnRight: boolean = false;
  _charType: uint = LineCluster._CHAR_SPACE;
  _elementsCount: uint = 0;

  constructor(element: LineElement) {
    this._element = element;
  }

  dump(): string {
    return tag('cluster', {
      xLeft: this._x,
      xCenter: this._x + this._width / 2,
      xRight: this._x + this._width,
      wordBoundaryOnLeft: this._wBOnLeft,
      wordBoundaryOnRight: this._wBOnRight,
    });
  }

  clone(): LineCluster {
    return Object.assign(new LineCluster(this._element), this, { _element: this._element.clone() });
  }

  __predraw(matrix: Matrix): boolean {
    let hasLarge = false;
    for (let element: LineElement | null = this._element; element; element = element._combElement)
      if (element.__predraw(matrix)) hasLarge = true;
    return hasLarge;
  }

  /** Fonts draw a mark of no width to the left, over the character that the pen has passed, and any other like a character. */
  __draw(ctx: WebGLContext2D, smoothing: boolean, matrix: Matrix, place: Place | null): void {
    this._element.__draw(ctx, smoothing, this._x, 0, matrix, place);
    for (let mark = this._element._combElement; mark; mark = mark._combElement)
      mark.__draw(ctx, smoothing, mark._width ? this._x : this._x + this._unjustWidth, 0, matrix, place);
  }
}
