/** Renders the sounds from `score.json`, 44,100 samples a second. Change numbers there. */
import { sounds } from '../../../src/game/symbols/contract';
import { renderEffect } from './effects';
import { isPiece, renderPiece } from './music';

/** Name → samples between -1 and 1, on one channel. */
export const renderSounds = (): Map<string, Float32Array<ArrayBuffer>> =>
  new Map(Object.keys(sounds).map(name => [name, isPiece(name) ? renderPiece(name) : renderEffect(name)]));
