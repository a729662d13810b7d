/** Thorns close over the picture; behind them somebody is still up with a lantern. Then they open again. */
import { Rectangle } from '../../../src/core/geom/Rectangle';
import { scenes as rows } from '../../../src/game/symbols/contract';
import type { Placed } from '../../../src/swf/author/Timeline';
import { Sheet } from '../../drawing/svg';
import { stageWindow, type Program } from '../GameMovie';
import { between, gently } from './motion';

const sheet = new Sheet('art/game/scenes/thorns.svg');

/** How far each hedge stands from the middle when all is covered: more than it takes. */
const OVERLAP = 22;

/**
 * Each hedge is longer than the screen. Only its thorns are a picture; from `SOLID` on it is a plain area of this colour, which needs none.
 */
const colors = [0x3a2f66, 0x251d47, 0x15122a];
const thorns = new Rectangle(-40, -44, 364, 518);
const SOLID = -20;

/** `openness` and `light` tell for each frame how far the hedges are apart, and how bright the lantern is, from 0 to 1. */
export const curtain =
  (
    name: Extract<keyof typeof rows, `transisi_${string}`>,
    openness: (frame: int) => number,
    light: (frame: int) => number,
  ): Program =>
  movie =>
    movie.clipOf(name, clip => {
      // The three hedges follow one another; all are outside the screen at first.
      const hedges = [0, 1, 2].map(nth => {
        const plain = movie.shape(pen => pen.fill(colors[nth]!).rect(0, thorns.y, 1, thorns.height));
        const drawn = sheet.draw(movie, `hedge${nth}`, thorns);
        const side = (): Record<'area' | 'edge', Placed> => ({ area: clip.place(plain), edge: clip.place(drawn) });
        return { nth, left: side(), right: side() };
      });
      const twigs = clip.place(sheet.draw(movie, 'twigs'));
      const lantern = clip.place(sheet.draw(movie, 'lantern'));
      return frame => {
        for (const { nth, left, right } of hedges) {
          const way = gently(Math.min(1, openness(frame) * (1 + 0.06 * nth)));
          const x = Math.round(350 + OVERLAP - 660 * way);
          // From the edge of the screen to the thorns.
          const width = Math.max(x + SOLID - stageWindow.x, 0);
          left.area.change({ x: stageWindow.x, scaleX: width });
          left.edge.change({ x });
          right.area.change({ x: 700 - stageWindow.x, y: 40, scaleX: -width });
          right.edge.change({ x: 700 - x, y: 40, scaleX: -1 });
        }
        twigs.change({ alpha: light(frame) });
        lantern.change({ alpha: light(frame) });
      };
    });

export const curtains = {
  transisi_start_mc: curtain(
    'transisi_start_mc',
    frame => between(frame, 4, 25),
    frame => 1 - between(frame, 4, 9),
  ),
  transisi_end_mc: curtain(
    'transisi_end_mc',
    frame => 1 - between(frame, 1, 19) + between(frame, 28, 38),
    frame => between(frame, 17, 21) - between(frame, 26, 30),
  ),
};
