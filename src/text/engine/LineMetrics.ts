/*
 * Walks once over a run of positioned clusters and reduces it to widths and heights. Each call to
 * `measure` resets the fields first, so one object can be used again for another run; an empty run
 * gives zeros.
 */
import { as3 } from '../../kernel/class';
import { LineCluster } from './LineCluster';
import { LineElement } from './LineElement';

/** The measures of a run of clusters. */
export class LineMetrics {
  static {
    as3(this, 'flash.__native.text.engine::LineMetrics');
  }

  _x: number = NaN;
  /** To the end of the last word. */
  _textWidth: number = NaN;
  _totalTextWidth: number = NaN;
  /** The text width before the line was justified. */
  _unjustifiedTextWidth: number = NaN;
  /** Without pictures. */
  _ascent: number = 0;
  _descent: number = 0;
  _totalAscent: number = 0;
  _totalDescent: number = 0;

  /** Measures the clusters from `begin` to before `end`. */
  measure(clusters: readonly LineCluster[], begin: int, end: int): this {
    this._x = begin < end ? clusters[begin]!._x : 0;
    this._textWidth = this._totalTextWidth = this._unjustifiedTextWidth = 0;
    this._ascent = this._descent = this._totalAscent = this._totalDescent = 0;
    let advance = 0;
    for (let i = begin; i < end; i++) {
      const cluster = clusters[i]!;
      const { _charType, _ascent, _descent, _unjustWidth } = cluster;
      // Distance from the run's left edge to this cluster's right edge. A word at 10, 6 wide, then
      // a blank at 16, 3 wide, give a text width of 6 and a total of 9.
      const right = cluster._x - this._x + cluster._width;
      this._totalTextWidth = right;
      this._totalAscent = Math.max(this._totalAscent, _ascent);
      this._totalDescent = Math.max(this._totalDescent, _descent);
      if (_charType === LineCluster._CHAR_WORD || _charType === LineCluster._CHAR_SLASH) {
        this._textWidth = right;
        // `advance` holds only the clusters before this one, so kerning behind the last word is
        // left out.
        this._unjustifiedTextWidth = advance + _unjustWidth;
      }
      advance += _unjustWidth + cluster._kernAdvance;
      // Pictures have counted towards the totals by now; only the text heights skip them.
      if (cluster._element._type === LineElement._EL_GRAPHIC) continue;
      this._ascent = Math.max(this._ascent, _ascent);
      this._descent = Math.max(this._descent, _descent);
    }
    return this;
  }
}
