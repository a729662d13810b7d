/*
 * Builds the tag for a morph shape from two outlines, pairing everything by position: the first
 * fill with the first fill, the first line with the first line, edge with edge. The counts are
 * compared before anything is built, which lets the later steps index into the end's styles
 * without checking. Fills and lines become records that hold a start and an end value, while what
 * cannot change along the way comes from the start alone. The end's own style changes are dropped,
 * and only its moves and edges are kept.
 */
import { Error } from '../../kernel/errors';
import { isBitmap, isFocal, isGradient, isSolid } from '../data/fillTypes';
import type { SWFLineStyle } from '../data/lineStyles';
import {
  SWFMorphFillStyle,
  SWFMorphFocalGradient,
  SWFMorphGradient,
  SWFMorphGradientRecord,
  SWFMorphLineStyle2,
} from '../data/morphStyles';
import { MOVE, SWFShapeRecordStyleChange, type SWFShapeRecord } from '../data/shapeRecords';
import type { SWFFillStyle } from '../data/SWFFillStyle';
import type { SWFMatrix } from '../data/SWFMatrix';
import { SWFShape } from '../data/SWFShape';
import { TagDefineMorphShape2 } from '../tags/TagDefineMorphShape';
import type { Outline } from './Outline';

/** Bitmaps of morphs are laid out in twips. */
const inTwips = (matrix: SWFMatrix): SWFMatrix => matrix.clone().divideByUnits(1 / 20);

/**
 * Joins two fills of one type. Since the types are equal once the first check has passed, testing
 * `start` alone settles which members `end` has too.
 */
function morphFill(start: SWFFillStyle, end: SWFFillStyle): SWFMorphFillStyle {
  const fill = new SWFMorphFillStyle();
  if (start.type !== end.type) throw new Error(`A morph cannot turn this fill into that one: ${start}; ${end}`);
  fill.type = start.type;
  if (isSolid(start)) return Object.assign(fill, { startColor: start.rgb, endColor: end.rgb });
  // The picture is the start's; the end contributes only its matrix.
  if (isBitmap(start))
    return Object.assign(fill, {
      bitmapId: start.bitmapId,
      startBitmapMatrix: inTwips(start.bitmapMatrix!),
      endBitmapMatrix: inTwips(end.bitmapMatrix!),
    });
  // A type that is neither solid, bitmap nor gradient yields a fill with nothing but its type.
  if (!isGradient(start)) return fill;
  const [from, to] = [start.gradient!, end.gradient!];
  // Colours are matched by index below, so a start with 3 colours and an end with 2 would leave
  // the third without a partner.
  if (from.records.length !== to.records.length)
    throw new Error(`The start's gradient has ${from.records.length} colours, the end's ${to.records.length}.`);
  const gradient = isFocal(start) ? new SWFMorphFocalGradient() : new SWFMorphGradient();
  // Spread and interpolation have a single value for the whole morph, so those of the end are
  // ignored.
  gradient.spreadMode = from.spreadMode;
  gradient.interpolationMode = from.interpolationMode;
  gradient.startFocalPoint = from.focalPoint;
  gradient.endFocalPoint = to.focalPoint;
  gradient.records = from.records.map(({ ratio, color }, i) =>
    Object.assign(new SWFMorphGradientRecord(), {
      startRatio: ratio,
      startColor: color,
      endRatio: to.records[i]!.ratio,
      endColor: to.records[i]!.color,
    }),
  );
  return Object.assign(fill, {
    gradient,
    startGradientMatrix: start.gradientMatrix,
    endGradientMatrix: end.gradientMatrix,
  });
}

function morphLine(start: SWFLineStyle, end: SWFLineStyle): SWFMorphLineStyle2 {
  const { width, color, fillType, startCapsStyle, endCapsStyle, jointStyle, miterLimitFactor, noClose } = start;
  const { hasFillFlag, noHScaleFlag, noVScaleFlag, pixelHintingFlag } = start;
  // With equal flags, either both lines have a fill or neither does; the call to `morphFill` below
  // relies on that.
  if (hasFillFlag !== end.hasFillFlag) throw new Error('A line of one colour cannot turn into one with a gradient.');
  return Object.assign(new SWFMorphLineStyle2(), {
    startCapsStyle,
    endCapsStyle,
    jointStyle,
    miterLimitFactor,
    noClose,
    hasFillFlag,
    noHScaleFlag,
    noVScaleFlag,
    pixelHintingFlag,
    startWidth: width,
    endWidth: end.width,
    startColor: color,
    endColor: end.color,
    fillType: hasFillFlag ? morphFill(fillType!, end.fillType!) : null,
  });
}

/** The end says where its contours begin; styles are the start's. */
const movesOnly = (records: readonly SWFShapeRecord[]): SWFShapeRecord[] =>
  records.flatMap(record => {
    if (!(record instanceof SWFShapeRecordStyleChange)) return [record];
    // A change that only picks styles or lines disappears; one that also moves is reduced to its
    // move.
    if (!(record.states & MOVE)) return [];
    // A new record is made because changing the existing one would alter the end outline itself.
    const move = new SWFShapeRecordStyleChange(null, MOVE);
    move.moveDeltaX = record.moveDeltaX;
    move.moveDeltaY = record.moveDeltaY;
    return [move];
  });

/** Joins two outlines that were drawn in the same steps. */
export function defineMorph(characterId: uint, start: Outline, end: Outline): TagDefineMorphShape2 {
  const edges = ({ records }: Outline): uint => records.filter(({ isEdgeRecord }) => isEdgeRecord).length;
  // Without this check a surplus style at the end would be lost silently, and a missing one would
  // reach `morphFill` or `morphLine` as undefined.
  for (const [what, from, to] of [
    ['edges', edges(start), edges(end)],
    ['fills', start.fillStyles.length, end.fillStyles.length],
    ['lines', start.lineStyles.length, end.lineStyles.length],
  ])
    if (from !== to)
      throw new Error(`The start of the morph has ${from} ${what}, its end ${to}: draw both in the same steps.`);

  const tag = new TagDefineMorphShape2();
  tag.characterId = characterId;
  tag.startBounds = start.bounds(true);
  tag.endBounds = end.bounds(true);
  tag.startEdgeBounds = start.bounds(false);
  tag.endEdgeBounds = end.bounds(false);
  // Testing the start is enough, as both outlines have the same number of lines by now.
  tag.flags = start.lineStyles.length ? 1 : 0;
  tag._morphFillStyles = start.fillStyles.map((fill, i) => morphFill(fill, end.fillStyles[i]!));
  tag._morphLineStyles = start.lineStyles.map((line, i) => morphLine(line, end.lineStyles[i]!));
  tag.startEdges = new SWFShape();
  // The start's records are shared with the outline, not copied, so changes to that array would
  // show in the tag.
  tag.startEdges.records = start.records;
  tag.endEdges = new SWFShape();
  tag.endEdges.records = movesOnly(end.records);
  return tag;
}
