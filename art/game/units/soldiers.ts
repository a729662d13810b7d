/** Soldiers: bodies that wear any look and hold the weapons of their class. */
import { units } from '../../../src/game/symbols/contract';
import type { TimelineSymbolName } from '../../../src/game/symbols/contract';
import type { Program } from '../GameMovie';
import type { UnitName } from './build';
import { joint, on } from './joints';
import { blow, breath, poseAt } from './poses';
import { unit } from './rig';

const places = { weapon2: joint(50, -38), skin: joint(0, 0), weapon: joint(-58, -34, -24) };
const names = Object.keys(units).filter(name => 'skin' in (units[name as UnitName].children ?? {})) as UnitName[];

export const soldiers = Object.fromEntries(
  names.map((name): [UnitName, Program] => [
    name,
    unit(name, movie => ({
      parts: Object.fromEntries(
        Object.entries(units[name].children!)
          .filter(([part]) => part in places)
          .map(([part, symbol]) => [part, movie.symbol((symbol as string).slice(1) as TimelineSymbolName)]),
      ),
      places({ state, frame, length, hit }) {
        const keys = blow({ rest: { lean: 0 }, windup: { lean: -15 }, strike: { lean: 17 } }, hit, length);
        const lean = state === 'attack' ? poseAt(keys, frame).lean : 2 * breath(frame, length);
        const body = joint(0, -52, lean);
        return Object.fromEntries(Object.entries(places).map(([part, place]) => [part, on(body, place)]));
      },
    })),
  ]),
);
