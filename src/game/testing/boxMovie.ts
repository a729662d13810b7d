/** The game's movie with boxes for pictures: all that battles need in tests. */
import type { Character } from '../../swf/author/Character';
import { Movie } from '../../swf/author/Movie';
import type { Timeline } from '../../swf/author/Timeline';
import { symbols, timelineSymbols, type Child, type SymbolRow } from '../symbols/contract';

type Box = readonly [left: number, top: number, width: number, height: number];

/** How far units reach ahead of them, on the screen: with a blow, and with their eyes. */
const reach: Readonly<Record<string, readonly [hit: number, near: number, far: number]>> = {
  ARCHER: [60, -60, 350],
  MAGE: [60, -60, 300],
  THROWER: [60, 0, 240],
  CAVALRY: [75, 0, 75],
  SWORDMASTER: [75, 0, 75],
  TANKER: [230, 0, 220],
  HERO: [120, 0, 120],
  BOSS: [150, 0, 150],
  TOWER: [0, -360, 360],
  PORTAL: [0, -500, 500],
};

/** Units are four times as large as they are shown, but for towers and portals. */
function unitBoxes(name: string): Record<string, Box> {
  const family = name.replace(/\d?_.*/, '');
  const isBuilding = family === 'TOWER' || family === 'PORTAL';
  const scale = isBuilding ? 1 : family === 'BOSS' ? 5 : 4;
  const height = isBuilding ? 130 : 260;
  const [hit, near, far] = reach[family] ?? [60, 0, 55];
  const box = (left: number, right: number): Box => [left * scale, -height, (right - left) * scale, height];
  return { bodyBox: box(-15, 15), hitBox: box(0, hit), rangeBox: box(near, far) };
}

const spellBox: Box = [-60, -120, 120, 120];
const missileBox: Box = [-20, -20, 40, 40];

function boxesOf(name: string, { base }: SymbolRow): Record<string, Box> {
  if (base.endsWith('::Character')) return unitBoxes(name);
  if (base.startsWith('Game.System.Spell')) return { hitBox: name === 'THUNDER' ? [-30, 200, 60, 200] : spellBox };
  return { hitBox: missileBox };
}

export function boxMovie(): Movie {
  const movie = new Movie({ width: 700, height: 470, frameRate: 21 });
  const known = new Map<string, Character>();
  const shapes = new Map<string, Character>();

  const box = (place: Box): Character => {
    const key = place.join();
    let clip = shapes.get(key);
    if (!clip) {
      const shape = movie.shape(pen => pen.fill(0x808080).rect(...place));
      shapes.set(key, (clip = movie.clip(timeline => timeline.place(shape))));
    }
    return clip;
  };

  /** The outline of a land: steps 30 wide, and 10 higher or lower than those beside them. */
  let outline: Character | undefined;
  const steps = (): Character =>
    (outline ??= movie.shape(pen => {
      for (let i = 0; i < 100; i++)
        pen.fill(i % 2 ? 0x404040 : 0x808080).rect(30 * i, 340 + 10 * (i % 5), 30, 130 - 10 * (i % 5));
    }));

  /** Texts are left out: the battle writes them, and nobody reads them here. */
  const placeChildren = (clip: Timeline, children: SymbolRow['children'], boxes: Record<string, Box> = {}): void => {
    for (const [name, child] of Object.entries(children ?? {})) {
      const character = characterOf(child, boxes[name]);
      if (character) clip.place(character, { name });
    }
  };

  const characterOf = (child: Child, place: Box = [0, 0, 20, 20]): Character | undefined => {
    if (child === 'text') return undefined;
    if (typeof child === 'object') return movie.clip(clip => placeChildren(clip, child));
    return child.startsWith('=') ? symbol(child.slice(1)) : box(place);
  };

  const symbol = (name: string): Character => {
    const made = known.get(name);
    if (made) return made;
    const row: SymbolRow = { ...symbols, ...timelineSymbols }[name as keyof typeof symbols];
    const character = movie.clip(clip => {
      if (name.startsWith('coll_')) clip.place(steps());
      placeChildren(clip, row.children, boxesOf(name, row));
      for (let frame = 1; frame <= row.frames; frame++) {
        for (const [label, at] of Object.entries(row.labels ?? {})) if (at === frame) clip.label(label);
        clip.frame();
      }
    });
    known.set(name, character);
    return name in timelineSymbols ? movie.link(`Thornwatch_fla.${name}`, character) : character;
  };

  for (const [name, row] of Object.entries(symbols))
    if (/^Game\.System|Sprite$/.test(row.base) || /^(battle_mc|cursor_spell_mc|.*_hbar_mc)$/.test(name))
      movie.link(name, symbol(name));
  return movie;
}
