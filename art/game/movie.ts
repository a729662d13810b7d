/** The game's movie: every symbol of the contract, each drawn by the program of its family. */
import { symbols, timelineSymbols, rootFrames } from '../../src/game/symbols/contract';
import { contractLabel } from '../../src/game/symbols/drawn';
import { effects } from './effects/effects';
import { GameMovie, type Programs } from './GameMovie';
import { icons } from './icons/icons';
import { lands } from './lands/lands';
import { scenes } from './scenes/scenes';
import { screens } from './screens/screens';
import { sounds } from './sounds/sounds';
import { units } from './units/units';

export const fileName = 'Thornwatch';

const programs: Programs = { ...units, ...effects, ...lands, ...screens, ...scenes, ...icons, ...sounds };

export default function make(): GameMovie {
  const movie = new GameMovie(programs);
  for (const name of Object.keys({ ...symbols, ...timelineSymbols }) as (keyof Programs)[]) movie.symbol(name);
  // The framework puts its layers above the main timeline, which shows nothing itself.
  movie.stage.label(contractLabel()).frame(rootFrames);
  return movie;
}
