/** The game's movie is drawn ahead, by the contract. Its main timeline is labelled with that, so that nobody plays an outdated one. */
import { Error } from '../../kernel/errors';
import { md5 } from '../../kernel/md5';
import { project } from '../../kernel/project';
import type { MovieClip } from '../../display/MovieClip';
import { symbols, timelineSymbols } from './contract';

/** Changes with whatever the drawings take from the contract. */
export const contractLabel = (): string =>
  `contract ${md5(
    JSON.stringify(
      Object.entries({ ...symbols, ...timelineSymbols }).map(([name, { kind, frames, labels, children }]) => [
        name,
        kind,
        frames,
        labels,
        children,
      ]),
    ),
  )}`;

/** For tests. */
export function checkMovie({ currentLabels }: MovieClip): void {
  if (currentLabels.some(({ name }) => name === contractLabel())) return;
  throw new Error(
    `art/built/Thornwatch.swf doesn't fit src/game/symbols/contract.ts and its tables any more: run "npm run art".`,
  );
}

/** For pages under development, which say so in place of an outdated game. */
export function fitsContract(root: MovieClip): boolean {
  try {
    checkMovie(root);
    return true;
  } catch (error) {
    project.onerror(error);
    return false;
  }
}
