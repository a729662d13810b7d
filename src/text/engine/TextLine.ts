import { Matrix } from '../../core/geom/Matrix';
import { Point } from '../../core/geom/Point';
import { Rectangle } from '../../core/geom/Rectangle';
import type { Vector } from '../../core/vector/defineVector';
import { VectorTextLineMirrorRegion } from '../../core/vector/vectors';
import type { DisplayObject } from '../../display/DisplayObject';
import { DisplayObjectContainer } from '../../display/DisplayObjectContainer';
import { DIRTY_CONTENT } from '../../display/internal/bits';
import { Sprite } from '../../display/Sprite';
import type { Event } from '../../events/Event';
import type { EventDispatcher } from '../../events/EventDispatcher';
import { MouseEvent } from '../../events/input/MouseEvent';
import { as3 } from '../../kernel/class';
import { ArgumentError, Error, RangeError } from '../../kernel/errors';
import { native, version } from '../../kernel/metaTags';
import { as } from '../../kernel/types';
import { TextBaseline, TextLineValidity, TextRotation } from './constants';
import type { LineCluster } from './LineCluster';
import { LineElementGraphic, type LineElement } from './LineElement';
import { LineMetrics } from './LineMetrics';
import type { LineMirrorRange } from './LineMirrorRange';
import type { TextBlock } from './TextBlock';
import { TextLineInternal } from './TextLineInternal';
import { TextLineMirrorRegion } from './TextLineMirrorRegion';

/**
 * A line of a text block. Its clusters stand in line coordinates: x runs along the text, and y down from the baseline. The
 * block's rotation turns these into the line's own space as a display object.
 */
export class TextLine extends DisplayObjectContainer {
  static {
    as3(this, 'flash.text.engine::TextLine', {
      final: true,
      meta: [native('TextLineObject', 'TextLineClass', { construct: 'none' }), version('10')],
    });
  }

  static readonly MAX_LINE_WIDTH: int = 1000000;

  /** @internal */
  static readonly _sLineMetrics = new LineMetrics();
  private static readonly _sMousePoint = new Point();

  declare readonly __internal: TextLineInternal;

  userData: unknown = null;
  /** @internal Copies, which stay as they are when the block formats its content again. */
  readonly _clusters: LineCluster[] = [];
  /** @internal */
  readonly _mirrorRegions: Vector<TextLineMirrorRegion> = new VectorTextLineMirrorRegion();
  /** @internal */
  _textBlock: TextBlock | null;
  /** @internal */
  _specifiedWidth: number;
  /** @internal */
  _lineOffset: number;
  /** @internal A line that has no room for anything still takes the first cluster. */
  _fitSomething: boolean;
  /** @internal */
  _nextLine: TextLine | null = null;
  /** @internal */
  _previousLine: TextLine | null = null;
  private _validity: string | null = TextLineValidity.INVALID;

  // Where the line stands in the block: by characters, and by clusters.
  /** @internal */
  _textBlockElementBeginIndex: int;
  private _rawTextLength: uint = 0;
  /** @internal */
  __textBlockAtomBeginIndex: int = 0;

  private _ascent: number = 0;
  private _descent: number = 0;
  private _totalAscent: number = 0;
  private _totalDescent: number = 0;
  private _textWidth: number = 0;
  private _unjustifiedTextWidth: number = 0;
  /** @internal The line's box in its own space. */
  readonly _bounds = new Rectangle();
  /** @internal From line coordinates to the line's own space. */
  readonly _lineRotationTransform = new Matrix();

  constructor(
    textBlock: TextBlock | null,
    beginIndex: int,
    specifiedWidth: number,
    lineOffset: number,
    fitSomething: boolean,
  ) {
    if (arguments.length === 0) throw new ArgumentError('TextLine$ class cannot be instantiated', 2012);
    super();
    this._textBlock = textBlock;
    this._textBlockElementBeginIndex = beginIndex | 0;
    this._specifiedWidth = +specifiedWidth;
    this._lineOffset = +lineOffset;
    this._fitSomething = !!fitSomething;
  }

  override __createInternal(): TextLineInternal {
    return new TextLineInternal(this);
  }

  // --- The line ------------------------------------------------------------------------------------------------------

  get textBlock(): TextBlock | null {
    return this._textBlock;
  }
  get nextLine(): TextLine | null {
    return this._nextLine;
  }
  get previousLine(): TextLine | null {
    return this._previousLine;
  }
  get specifiedWidth(): number {
    return this._specifiedWidth;
  }
  get textBlockBeginIndex(): int {
    return this._textBlockElementBeginIndex;
  }
  get rawTextLength(): int {
    return this._rawTextLength;
  }
  get atomCount(): int {
    return this._clusters.length;
  }
  get mirrorRegions(): Vector<TextLineMirrorRegion> {
    return this._mirrorRegions;
  }

  get validity(): string | null {
    return this._validity;
  }
  set validity(value: string | null) {
    this._validity = as(value, String);
  }

  /** Of the text alone. */
  get ascent(): number {
    return this._ascent;
  }
  get descent(): number {
    return this._descent;
  }
  get textHeight(): number {
    return this._ascent + this._descent;
  }

  /** With the pictures. */
  get totalAscent(): number {
    return this._totalAscent;
  }
  get totalDescent(): number {
    return this._totalDescent;
  }
  get totalHeight(): number {
    return this._totalAscent + this._totalDescent;
  }

  /** To the end of the last word. */
  get textWidth(): number {
    return this._textWidth;
  }
  get unjustifiedTextWidth(): number {
    return this._unjustifiedTextWidth;
  }

  get hasGraphicElement(): boolean {
    return this._clusters.some(({ _element }) => _element instanceof LineElementGraphic);
  }
  get hasTabs(): boolean {
    return this._clusters.some(({ _element }) => _element._charCode === 9);
  }

  /** How far below the roman baseline another one lies. */
  getBaselinePosition(baseline: string): number {
    switch (baseline) {
      case TextBaseline.ROMAN:
      case TextBaseline.USE_DOMINANT_BASELINE:
        return 0;
      case TextBaseline.ASCENT:
      case TextBaseline.IDEOGRAPHIC_TOP:
        return -this._ascent;
      case TextBaseline.DESCENT:
      case TextBaseline.IDEOGRAPHIC_BOTTOM:
        return this._descent;
      case TextBaseline.IDEOGRAPHIC_CENTER:
        return (this._descent - this._ascent) / 2;
    }
    return Error.throwError(ArgumentError, 2008, 'dominantBaseline');
  }

  getMirrorRegion(mirror: EventDispatcher): TextLineMirrorRegion | null {
    return this._mirrorRegions.find(region => region.mirror === mirror) ?? null;
  }

  // --- Atoms ---------------------------------------------------------------------------------------------------------

  /** −1 where there is none. */
  getAtomIndexAtPoint(stageX: number, stageY: number): int {
    const point = this.__internal.__globalToLocal(
      TextLine._sMousePoint.__setTo(+stageX, +stageY),
      TextLine._sMousePoint,
    );
    return this.__getAtomIndexAtLocalPoint(point.x, point.y);
  }

  /** The character is counted from the line's first; −1 when the line doesn't have it. */
  getAtomIndexAtCharIndex(charIndex: int): int {
    let end = 0;
    return charIndex < 0 ? -1 : this._clusters.findIndex(cluster => charIndex < (end += cluster._elementsCount));
  }

  getAtomTextBlockBeginIndex(atomIndex: int): int {
    let index = this._textBlockElementBeginIndex;
    for (let i = this.__checkAtomIndex(atomIndex) - 1; i >= 0; i--) index += this._clusters[i]!._elementsCount;
    return index;
  }

  getAtomTextBlockEndIndex(atomIndex: int): int {
    return this.getAtomTextBlockBeginIndex(atomIndex) + this.__atom(atomIndex)._elementsCount;
  }

  getAtomWordBoundaryOnLeft(atomIndex: int): boolean {
    return this.__atom(atomIndex)._wBOnLeft;
  }

  /** In the line's own space. */
  getAtomBounds(atomIndex: int): Rectangle {
    const { _x, _width, _ascent, _descent } = this.__atom(atomIndex);
    const bounds = new Rectangle(_x, -_ascent, _width, _ascent + _descent);
    return this._lineRotationTransform.__transformRectangleInPlace(bounds);
  }

  /** The middle of the atom, counted along the line. */
  getAtomCenter(atomIndex: int): number {
    const { _x, _width } = this.__atom(atomIndex);
    return _x + _width / 2;
  }

  /** All text runs from left to right. */
  getAtomBidiLevel(atomIndex: int): int {
    this.__checkAtomIndex(atomIndex);
    return 0;
  }

  getAtomTextRotation(atomIndex: int): string | null {
    return this.__atom(atomIndex)._element.contentElement().textRotation;
  }

  /** Null for characters. */
  getAtomGraphic(atomIndex: int): DisplayObject | null {
    const { _element } = this.__atom(atomIndex);
    return _element instanceof LineElementGraphic ? _element._graphicElement.graphic : null;
  }

  /** Lines keep what they are drawn from. */
  flushAtomData(): void {}

  private __checkAtomIndex(atomIndex: int): int {
    const index = atomIndex | 0;
    return index >= 0 && index < this._clusters.length ? index : Error.throwError(RangeError, 2006);
  }

  private __atom(atomIndex: int): LineCluster {
    return this._clusters[this.__checkAtomIndex(atomIndex)]!;
  }

  /** @internal A gap between two atoms belongs to the first. */
  __getAtomIndexAtLocalPoint(x: number, y: number): int {
    const { _clusters: clusters } = this;
    const point = this.__lineLocalPoint(TextLine._sMousePoint.__setTo(x, y));
    for (let i = 0; i < clusters.length; i++) {
      const { _x, _width, _ascent, _descent } = clusters[i]!;
      const right = i + 1 < clusters.length ? clusters[i + 1]!._x : _x + _width;
      if (point.x >= _x && point.x < right) return point.y >= -_ascent && point.y <= _descent ? i : -1;
    }
    return -1;
  }

  /** @internal From the line's own space to line coordinates. */
  __lineLocalPoint(point: Point): Point {
    return this._lineRotationTransform.__transformInversePointInPlace(point);
  }

  /** @internal From line coordinates to the canvas, in a matrix that the next call fills anew. */
  __lineWorldTransform(): Matrix {
    return lineWorld.__copyFrom(this._lineRotationTransform).__concat(this.__internal.__getWorldTransform());
  }

  // --- For the block -------------------------------------------------------------------------------------------------

  /** @internal After the clusters have been replaced. */
  __prepare(ranges: readonly LineMirrorRange[]): void {
    this.__updateTransform();
    this.__updateMetrics();
    this.__setMirrorRegions(ranges);
    this.__setChildren();
    this.__setDirty(DIRTY_CONTENT);
  }

  /** @internal The block has let go of the line, which still shows its text. */
  __release(): void {
    this._textBlock = this._nextLine = this._previousLine = null;
    this._validity = TextLineValidity.INVALID;
  }

  private __updateTransform(): void {
    const angle = TextRotation.__convertToNumber(this._textBlock?.lineRotation ?? null);
    this._lineRotationTransform.__identity().__rotate(((angle === 270 ? -90 : angle) * Math.PI) / 180);
  }

  private __updateMetrics(): void {
    const metrics = TextLine._sLineMetrics.measure(this._clusters, 0, this._clusters.length);
    this._ascent = metrics._ascent;
    this._descent = metrics._descent;
    this._totalAscent = metrics._totalAscent;
    this._totalDescent = metrics._totalDescent;
    this._textWidth = metrics._textWidth;
    this._unjustifiedTextWidth = metrics._unjustifiedTextWidth;
    this._rawTextLength = this._clusters.reduce((length, cluster) => length + cluster._elementsCount, 0);
    this._bounds.__setTo(0, -this._totalAscent, this._textWidth, this.totalHeight);
    this._lineRotationTransform.__transformRectangleInPlace(this._bounds);
  }

  private __setMirrorRegions(ranges: readonly LineMirrorRange[]): void {
    this._mirrorRegions.length = 0;
    const begin = this._textBlockElementBeginIndex;
    for (const range of ranges) {
      const first = Math.max(range._elementBegin - begin, 0);
      const end = Math.min(range._elementEnd - begin, this._rawTextLength);
      if (first < end)
        this.__setMirrorRegion(range, this.getAtomIndexAtCharIndex(first), this.getAtomIndexAtCharIndex(end - 1));
    }
  }

  private __setMirrorRegion({ _eventMirror, _content }: LineMirrorRange, first: int, last: int): void {
    const metrics = TextLine._sLineMetrics.measure(this._clusters, first, last + 1);
    const { _x, _textWidth, _totalAscent, _totalDescent } = metrics;
    const bounds = new Rectangle(_x, this._lineOffset - _totalAscent, _textWidth, _totalAscent + _totalDescent);
    this._lineRotationTransform.__transformRectangleInPlace(bounds);
    const region = new TextLineMirrorRegion(this, null, null, _eventMirror, _content, bounds);
    // A line that is made again on the stage is no news, but mirrors want to hear when it leaves.
    region.__broadcastSetStage(this.stage, false, true);
    this._mirrorRegions.push(region);
  }

  /** Each picture stands in a sprite of its own, which has the place: its own one belongs to the game. */
  private __setChildren(): void {
    this.removeChildren();
    for (const { _x, _element } of this._clusters) {
      if (!(_element instanceof LineElementGraphic)) continue;
      const holder = new Sprite();
      const place = new Matrix(1, 0, 0, 1, _x + _element._x, _element._y);
      holder.transform.matrix = place.__concat(this._lineRotationTransform);
      const { graphic } = _element._graphicElement;
      if (graphic) holder.__addChildAt(graphic, 0, false, false);
      this.__addChildAt(holder, this.numChildren, false, false);
    }
  }

  /** @internal Mirrors hear of an event after the line. */
  override __dispatchMouse(event: Event): boolean {
    const goesOn = super.__dispatchMouse(event);
    if (event instanceof MouseEvent) for (const region of this._mirrorRegions.slice()) region.__dispatchMouse(event);
    return goesOn;
  }

  // --- Debugging -----------------------------------------------------------------------------------------------------

  dump(): string | null {
    return this.__dump();
  }

  /** @internal */
  __dump(): string | null {
    if (this._validity !== TextLineValidity.VALID) return null;
    const elements: string[] = [];
    for (const { _x, _element } of this._clusters)
      for (let element: LineElement | null = _element; element; element = element._combElement)
        elements.push(`\t\t\t${element.dump(_x, 0)}\n`);
    const clusters = this._clusters.map(cluster => `\t\t\t${cluster.dump()}\n`);
    return (
      `\t<line ascent='${this._ascent}' descent='${this._descent}' rotation='0'>\n` +
      `\t\t<elements>\n${elements.join('')}\t\t</elements>\n` +
      `\t\t<clusters>\n${clusters.join('')}\t\t</clusters>\n` +
      '\t</line>\n'
    );
  }

  override toString(): string {
    return '[object TextLine]';
  }
}

const lineWorld = new Matrix();
