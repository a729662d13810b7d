import { beforeAll, beforeEach, describe, expect, test } from 'vitest';
import makeMovie from '../../../art/game/movie';
import game from '../../../art/built/Thornwatch.swf?bytes';
import { gameHash } from '../../kernel/class';
import { codecReady } from '../../kernel/codec/start';
import { embedLibrary } from '../../movies/embedded';
import type { SWFTimelineContainer } from '../../swf/SWFTimelineContainer';
import type { SWF } from '../../swf/SWF';
import { TagDefineButton2 } from '../../swf/tags/buttonTags';
import { TagDefineSound } from '../../swf/tags/soundTags';
import { TagFrameLabel } from '../../swf/tags/structureTags';
import { TagDefineEditText } from '../../swf/tags/TagDefineText';
import { TagDefineSprite } from '../../swf/tags/TagDefineSprite';
import { TagPlaceObject2, TagRemoveObject2, TagShowFrame } from '../../swf/tags/TagPlaceObject';
import { play } from '../../swf/testing/play';
import './classes';
import { rootFrames, symbols, timelineSymbols, type Children, type SymbolRow } from './contract';
import { checkMovie } from './drawn';
import { getDefinitionByName } from './reflection';

const rows: Record<string, SymbolRow> = {
  ...symbols,
  ...Object.fromEntries(Object.entries(timelineSymbols).map(([name, row]) => [`Thornwatch_fla.${name}`, row])),
};
const kinds = { clip: TagDefineSprite, button: TagDefineButton2, text: TagDefineEditText, sound: TagDefineSound };

let swf: SWF;
beforeAll(codecReady);
beforeEach(() => {
  const player = play(game());
  checkMovie(player.root);
  ({ swf } = player);
});

const definitionOf = (name: string): unknown => swf.getDefinitionTag(swf.getSWFSymbol(name)!.tagId);

describe('the movie in the application', () => {
  test('has exactly the symbols of the contract', () => {
    const names = ['Thornwatch_fla.MainTimeline', ...Object.keys(rows)];
    expect(new Set(swf._symbols.map(({ name }) => name))).toEqual(new Set(names));
    expect(new Set(swf._symbols.map(({ tagId }) => tagId)).size).toBe(names.length);
    const { frameCount, frameRate, frameSize } = swf;
    expect([frameCount, frameRate, frameSize.width, frameSize.height]).toEqual([rootFrames, 21, 700, 470]);
  });

  /** What the timeline names, and where a named child is taken away or replaced. */
  function read({ _tags }: SWFTimelineContainer) {
    const labels: [string, int][] = [];
    const children = new Map<string, unknown>();
    const depths = new Map<uint, string>();
    const changed: string[] = [];
    let frame = 1;
    for (const tag of _tags)
      if (tag instanceof TagShowFrame) frame++;
      else if (tag instanceof TagFrameLabel) labels.push([tag.frameName!, frame]);
      else if (tag instanceof TagRemoveObject2) {
        if (depths.has(tag.depth)) changed.push(depths.get(tag.depth)!);
      } else if (tag instanceof TagPlaceObject2 && tag.characterId) {
        if (tag.instanceName) {
          if (frame === 1) children.set(tag.instanceName, swf.getDefinitionTag(tag.characterId));
          depths.set(tag.depth, tag.instanceName);
        } else if (depths.has(tag.depth)) changed.push(depths.get(tag.depth)!);
      }
    return { labels, children, changed, frames: frame - 1 };
  }

  function compareChildren(clip: unknown, wanted: Children, path: string): void {
    const { children, changed } = read(clip as SWFTimelineContainer);
    expect.soft([...children.keys()].sort(), `children of ${path}`).toEqual(Object.keys(wanted).sort());
    // A child that is placed anew forgets its listeners and the frame that the game chose.
    expect
      .soft(
        changed.filter(name => name !== 'tutorial_text_'),
        path,
      )
      .toEqual([]);
    for (const [name, child] of Object.entries(wanted)) {
      const found = children.get(name);
      const at = `${path}.${name}`;
      if (typeof child === 'object') compareChildren(found, child, at);
      else if (child.startsWith('=')) {
        const symbol = child.slice(1);
        expect.soft(found, at).toBe(definitionOf(symbol in symbols ? symbol : `Thornwatch_fla.${symbol}`));
      } else {
        const [kind, frames = '1'] = child.split(' ') as [keyof typeof kinds, string?];
        expect.soft(found, at).toBeInstanceOf(kinds[kind]);
        if (kind === 'clip') expect.soft(read(found as SWFTimelineContainer).frames, at).toBe(Number(frames));
      }
    }
  }

  test('has each of them as the contract says', () => {
    for (const [name, { kind, frames, labels = {}, children = {} }] of Object.entries(rows)) {
      const tag = definitionOf(name);
      expect.soft(tag, name).toBeInstanceOf(kinds[kind]);
      if (!(tag instanceof TagDefineSprite)) continue;
      const found = read(tag);
      expect.soft([found.frames, found.labels], name).toEqual([frames, Object.entries(labels)]);
      compareChildren(tag, children, name);
    }
  });
});

describe('every class', () => {
  test('makes its symbol for the game', () => {
    embedLibrary({ name: 'game', movie: { path: 'game.swf', hash: gameHash } });
    for (const [name, { kind, frames }] of Object.entries(rows)) {
      const made = new (getDefinitionByName(name))();
      expect([name, !!made.__constructed || kind === 'button']).toEqual([name, true]);
      if (kind === 'clip') expect([name, made.totalFrames ?? 1]).toEqual([name, frames]);
    }
  });

  test('makes its symbol for a timeline, and makes it anew when it comes back', () => {
    const movie = makeMovie();
    for (const [name, { kind }] of Object.entries({ ...symbols, ...timelineSymbols }))
      if (kind !== 'sound') movie.stage.place(movie.symbol(name as keyof typeof symbols), { name });
    const { root, pass } = play(movie);
    pass(rootFrames);
    expect(root.numChildren).toBe(Object.values(rows).filter(({ kind }) => kind !== 'sound').length);
    pass(2 * (rootFrames + 1));
  });
});
