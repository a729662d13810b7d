/** Reads `texts.txt`, which tells how it is written. */
import { lessons, scenes as rows } from '../../../src/game/symbols/contract';
import { checkLetters } from '../letters';
import type { Mood } from './people';
import source from './texts.txt?raw';

export type SceneName = keyof typeof rows;

export interface Page {
  speaker: string;
  text: string;
}

interface Scene {
  pages: Page[];
  /** How the hero looks, where it isn't as usual. */
  mood?: Mood;
}

function read(): Map<string, Scene> {
  const scenes = new Map<string, Scene>();
  let pages: Page[] = [];
  for (const [i, line] of source.split('\n').entries()) {
    if (/^(#.*)?$/.test(line)) continue;
    checkLetters(`texts.txt, line ${i + 1}`, line);
    const [, speaker, text] = /^(\w+): (.+)$/.exec(line) ?? [];
    const [, name = '', mood] = /^(\w+)(?: (calm|alone))?$/.exec(line) ?? [];
    if (speaker) pages.push({ speaker, text: text! });
    else if (name in rows) scenes.set(name, { pages: (pages = []), mood: mood as Mood | undefined });
    else throw new Error(`texts.txt: "${line}" is neither a scene nor somebody's words, like "Nico: I was early."`);
  }
  return scenes;
}

const scenes = read();

/** How the hero looks in a dialogue. */
export const moodOf = (name: SceneName): Mood =>
  scenes.get(name)?.mood ?? (name.includes('_after_') ? 'calm' : 'stern');

/** A text for each page of a scene. */
export function textsOf(name: SceneName): readonly Page[] {
  const { pages = [] } = scenes.get(name) ?? {};
  const isReport = name.includes('story');
  const count = isReport ? 1 : rows[name].frames;
  if (pages.length !== count) throw new Error(`texts.txt has ${pages.length} pages for ${name}, which shows ${count}.`);
  const told = pages.map(({ speaker }) => speaker).join(' ');
  if (name === 'battle_tut_lesson' && told !== lessons.join(' '))
    throw new Error(`texts.txt has the lessons ${told}; in contract.ts they are ${lessons.join(' ')}.`);
  return pages;
}

/**
 * Lines of nearly the same length, as few as fit. One may be up to `slack` characters longer or shorter if it then ends with a sentence.
 */
export function evenLines(text: string, longest: int, slack = 0): string[] {
  const lines: string[] = [];
  let rest = text;
  for (let count = Math.ceil(text.length / longest); count > 1; count--) {
    const middle = rest.length / count;
    const cost = (end: int): number => {
      const isTooLong = end > longest || rest.length - end - 1 > longest * (count - 1);
      return Math.abs(end - middle) - (/[.?!]/.test(rest[end - 1]!) ? slack : 0) + (isTooLong ? longest : 0);
    };
    const ends = Array.from(rest.matchAll(/ /g), ({ index }) => index);
    const end = ends.reduce((best, next) => (cost(next) < cost(best) ? next : best));
    lines.push(rest.slice(0, end));
    rest = rest.slice(end + 1);
  }
  return [...lines, rest];
}
