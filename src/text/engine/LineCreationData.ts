import { IllegalOperationError } from '../../core/errors/IllegalOperationError';
import { as3 } from '../../kernel/class';
import { FontManager } from '../FontManager';
import type { ContentElement } from './ContentElement';
import { GraphicElement } from './GraphicElement';
import { GroupElement } from './GroupElement';
import { LineCluster } from './LineCluster';
import { LineElement, LineElementGlyph, LineElementGraphic } from './LineElement';
import { LineMirrorRange } from './LineMirrorRange';
import type { TextBlock } from './TextBlock';
import { TextElement } from './TextElement';
import type { TextLine } from './TextLine';

/**
 * The measured content of a text block, from which its lines are made.
 *
 * Two counts run side by side: that of the elements, one for each UTF-16 unit of the raw text, and that of the clusters, in
 * which marks belong to the character that they stand on.
 */
export class LineCreationData {
  static {
    as3(this, 'flash.__native.text.engine::LineCreationData');
  }

  _textElements: LineElement[] = [];
  _textClusters: LineCluster[] = [];
  _mirrorRanges: LineMirrorRange[] = [];

  constructor(readonly _textBlock: TextBlock) {}

  // --- Formatting ----------------------------------------------------------------------------------------------------

  /** Measures the block's content. False when there is none. */
  format(): boolean {
    const { content } = this._textBlock;
    if (!content) return false;
    this._textElements = [];
    this._textClusters = [];
    this._mirrorRanges = [];
    this.__formatContent(content);
    this.__createClusters();
    return true;
  }

  private __formatContent(content: ContentElement): void {
    if (content instanceof TextElement) this.__formatTextElement(content);
    else if (content instanceof GraphicElement) this.__formatGraphicElement(content);
    else if (content instanceof GroupElement) for (const element of content._elements) this.__formatContent(element);
  }

  private __formatTextElement(element: TextElement): void {
    const { elementFormat, rawText } = element;
    if (!elementFormat)
      throw new IllegalOperationError(
        'One or more elements of the content of the TextBlock has a null ElementFormat..',
        2175,
      );
    const begin = this._textElements.length;
    const end = begin + (rawText?.length ?? 0);
    for (let i = begin; i < end; i++)
      this._textElements.push(new LineElementGlyph(element, rawText!.charCodeAt(i - begin)));
    FontManager.formatElements(elementFormat, this._textElements, begin, end);
    this.__pushMirrorRange(element, begin, end);
  }

  /** A picture stands on the baseline. */
  private __formatGraphicElement(element: GraphicElement): void {
    const { elementFormat, elementWidth, elementHeight } = element;
    const begin = this._textElements.length;
    const graphic = new LineElementGraphic(element, element.rawText!.charCodeAt(0));
    graphic._y = -elementHeight;
    graphic._width = elementWidth;
    graphic._ascent = elementHeight;
    if (elementFormat) graphic._descent = FontManager.elementFormatDescent(elementFormat);
    this._textElements.push(graphic);
    this.__pushMirrorRange(element, begin, begin + 1);
  }

  /** The groups around the element come first, the outermost before all others. */
  private __pushMirrorRange(element: ContentElement, begin: uint, end: uint): void {
    if (element.groupElement) this.__pushMirrorRange(element.groupElement, begin, end);
    const { eventMirror } = element;
    if (eventMirror) this._mirrorRanges.push(new LineMirrorRange(element, eventMirror, begin, end));
  }

  private __createClusters(): void {
    const clusters = this._textClusters;
    let isBetweenWords = true;
    let previous: LineElement | null = null;
    let cluster: LineCluster | undefined;
    for (const element of this._textElements) {
      const isMark = element._charCode >= 0x300 && element._charCode <= 0x36f;
      const isGraphic = element._type === LineElement._EL_GRAPHIC;
      const type = charType(element._charCode);
      if (isMark && previous) previous._combElement = element;
      else clusters.push((cluster = new LineCluster(element)));
      const own = cluster!;
      own._elementsCount++;
      own._charType = type;
      if (type === LineCluster._CHAR_SLASH) {
        // The slash still belongs to the word before it.
        own._wBOnRight = isBetweenWords = true;
      } else if (isBetweenWords && type === LineCluster._CHAR_WORD) {
        own._wBOnLeft = true;
        isBetweenWords = false;
      } else if (isGraphic || (!isBetweenWords && type !== LineCluster._CHAR_WORD)) {
        const before = clusters[clusters.length - 2];
        if (before) before._wBOnRight = true;
        isBetweenWords = true;
      }
      if (isGraphic) own._wBOnLeft = own._wBOnRight = isBetweenWords = true;
      if (!isMark) {
        own._unjustWidth = element._width;
        own._kernAdvance = element._kernAdvance;
      }
      own._ascent = Math.max(own._ascent, element._ascent);
      own._descent = Math.max(own._descent, element._descent);
      previous = element;
    }
    if (cluster && !isBetweenWords) cluster._wBOnRight = true;
  }

  // --- Lines ---------------------------------------------------------------------------------------------------------

  /** Fills the line with copies of the clusters from `begin` on that fit into it. False behind the end of the text. */
  createLine(begin: uint, line: TextLine): boolean {
    const clusters = this._textClusters;
    const count = begin < clusters.length ? this.__placeClusters(begin, line) : 0;
    line._clusters.length = 0;
    for (let i = begin; i < begin + count; i++) line._clusters.push(clusters[i]!.clone());
    line.__textBlockAtomBeginIndex = begin;
    line.__prepare(this._mirrorRanges);
    return begin < clusters.length;
  }

  /** Answers how many clusters the line takes. */
  private __placeClusters(begin: uint, { specifiedWidth: width, _fitSomething }: TextLine): uint {
    const end = this.__setClusterOffsets(begin, width);
    const count = this.__countFitting(begin, end, width) || (_fitSomething ? 1 : 0);
    return this._textBlock._textJustifier?.__lineJustify(this, begin, count, width) ?? count;
  }

  /**
   * Puts the clusters side by side, as they were before any justification. Answers the last one: the line break, the first letter
   * that doesn't fit, or the end of the text.
   */
  private __setClusterOffsets(begin: uint, width: number): uint {
    const last = this._textClusters.length - 1;
    let x = 0;
    for (let i = begin; ; i++) {
      const cluster = this._textClusters[i]!;
      cluster._x = x;
      cluster._width = cluster._unjustWidth;
      const fits = x + cluster._width <= width || isBlank(cluster);
      if (!fits || i === last || this.__isLineBreak(i)) return i;
      x += cluster._width + cluster._kernAdvance;
    }
  }

  /** CR and LF together are one line break. */
  private __isLineBreak(index: uint): boolean {
    const type = this._textClusters[index]!._charType;
    if (type === LineCluster._CHAR_CR) return this._textClusters[index + 1]?._charType !== LineCluster._CHAR_LF;
    return type === LineCluster._CHAR_LF;
  }

  private __countFitting(begin: uint, end: uint, width: number): uint {
    const clusters = this._textClusters;
    let last = end;
    while (last >= begin && !(clusters[last]!._x + clusters[last]!._width <= width)) last--;
    if (last < begin) return 0;
    if (clusters[last]!._wBOnRight || isBlank(clusters[last]!)) {
      // The spaces behind it stay on the line, wherever they end, and so does the line break.
      do last++;
      while (last <= end && isBlank(clusters[last]!));
      return last - begin;
    }
    // A word that begins on the line but doesn't end there goes to the next one, unless it is all that the line has.
    const word = this.__prevBeginOfWord(last, begin);
    return word > begin && this.__prevEndOfWord(last, begin) >= begin ? word - begin : last - begin + 1;
  }

  // --- Words: the nearest cluster from the one given on, or −1 --------------------------------------------------------

  __nextEndOfWord(index: int): int {
    for (let i = index; i < this._textClusters.length; i++) if (this._textClusters[i]!._wBOnRight) return i;
    return -1;
  }

  __nextBeginOfWord(index: int): int {
    for (let i = index; i < this._textClusters.length; i++) if (this._textClusters[i]!._wBOnLeft) return i;
    return -1;
  }

  __prevEndOfWord(index: int, first: int = 0): int {
    for (let i = index; i >= first; i--) if (this._textClusters[i]!._wBOnRight) return i;
    return -1;
  }

  __prevBeginOfWord(index: int, first: int = 0): int {
    for (let i = index; i >= first; i--) if (this._textClusters[i]!._wBOnLeft) return i;
    return -1;
  }

  // --- Boundaries, in characters. Beyond them lie the text's own ends ------------------------------------------------

  findNextAtomBoundary(charIndex: int): int {
    const cluster = this.__findClusterAtCharIndex(charIndex);
    return cluster < 0 ? this._textElements.length : this.__getClusterLastElementIndex(cluster);
  }

  findPreviousAtomBoundary(charIndex: int): int {
    const cluster = this.__findClusterAtCharIndex(charIndex - 1);
    return cluster < 0 ? this._textElements.length : this.__getClusterFirstElementIndex(cluster);
  }

  /** The end of the word in which the character stands, or else the beginning of the next one. */
  findNextWordBoundary(charIndex: int): int {
    const cluster = this.__findClusterAtCharIndex(charIndex);
    if (cluster < 0) return this._textElements.length;
    const begin = this.__nextBeginOfWord(cluster);
    const end = this.__nextEndOfWord(cluster);
    if (end >= 0 && (begin === cluster || begin < 0 || end < begin)) return this.__getClusterLastElementIndex(end);
    return begin < 0 ? this._textElements.length : this.__getClusterFirstElementIndex(begin);
  }

  /** The beginning of the word in which the character before stands, or else the end of the one before. */
  findPreviousWordBoundary(charIndex: int): int {
    const cluster = this.__findClusterAtCharIndex(charIndex - 1);
    if (cluster < 0) return this._textElements.length;
    const begin = this.__prevBeginOfWord(cluster);
    const end = this.__prevEndOfWord(cluster);
    if (begin >= 0 && (begin > end || end === cluster)) return this.__getClusterFirstElementIndex(begin);
    return end < 0 ? 0 : this.__getClusterLastElementIndex(end);
  }

  /** −1 behind the text; before it, the first cluster. */
  private __findClusterAtCharIndex(charIndex: int): int {
    let end = 0;
    return this._textClusters.findIndex(cluster => charIndex < (end += cluster._elementsCount));
  }

  private __getClusterFirstElementIndex(cluster: int): int {
    let count = 0;
    for (let i = 0; i < cluster; i++) count += this._textClusters[i]!._elementsCount;
    return count;
  }

  private __getClusterLastElementIndex(cluster: int): int {
    return this.__getClusterFirstElementIndex(cluster + 1);
  }
}

const isBlank = ({ _charType }: LineCluster): boolean =>
  _charType !== LineCluster._CHAR_WORD && _charType !== LineCluster._CHAR_SLASH;

function charType(code: uint): uint {
  switch (code) {
    case 0x20:
    case 0x09:
      return LineCluster._CHAR_SPACE;
    case 0x0d:
      return LineCluster._CHAR_CR;
    case 0x0a:
      return LineCluster._CHAR_LF;
    case 0x2f:
      return LineCluster._CHAR_SLASH;
  }
  return LineCluster._CHAR_WORD;
}
