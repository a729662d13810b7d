/** Dialogues before and after battles, the heroes' stories, transitions and lessons. */
import { scenes as rows, type CutSceneName } from '../../../src/game/symbols/contract';
import type { Programs } from '../GameMovie';
import { curtains } from './curtain';
import { dialogue } from './dialogues';
import { lesson } from './lessons';
import { stories, story } from './stories';

export { resultPicture } from './results';

const map = <Name extends string, Value>(names: readonly Name[], make: (name: Name) => Value): Record<Name, Value> =>
  Object.fromEntries(names.map(name => [name, make(name)])) as Record<Name, Value>;

const isDialogue = (name: string): name is CutSceneName => /^hero\d_(start|after)_/.test(name);

/** There the Warden covers none of the places that he talks about, nor the way out. */
const aboveTheTown: [number, number] = [22, -40];

export const scenes = {
  ...map(Object.keys(rows).filter(isDialogue), dialogue),
  ...map(Object.keys(stories) as (keyof typeof stories)[], story),
  ...curtains,
  battle_tut_lesson: lesson('battle_tut_lesson'),
  tutBattle_mc: lesson('tutBattle_mc'),
  tutWorld_mc: lesson('tutWorld_mc', aboveTheTown),
  tutClear_mc: lesson('tutClear_mc', aboveTheTown),
} satisfies Partial<Programs>;
