/** Renders the sounds from `score.json`, 44,100 samples a second. Change numbers there. */
import { sounds } from '../../../src/game/symbols/contract';
import { isEffect, renderEffect } from './effects';
import { isPiece, renderPiece } from './music';

/** Name → samples between -1 and 1, on one channel. What the score doesn't have is a recording, whose file stays as it is. */
export const renderSounds = (names = Object.keys(sounds)): Map<string, Float32Array<ArrayBuffer>> =>
  new Map(
    names
      .filter(name => isPiece(name) || isEffect(name))
      .map(name => [name, isPiece(name) ? renderPiece(name) : renderEffect(name)]),
  );
