import { beforeAll, describe, expect, test } from 'vitest';
import { getClassInfo } from '../../kernel/classInfo';
import { definitionOf, gameHash } from '../../kernel/class';
import { codecReady } from '../../kernel/codec/start';
import { embedLibrary } from '../../movies/embedded';
import { Movie } from '../../swf/author/Movie';
import type { MovieClip } from '../../swf/instance/MovieClip';
import { play } from '../../swf/testing/play';
import './classes';
import { badges, symbols, timelineSymbols, type Child } from './contract';
import { create } from './create';
import { Partner } from './Partner';
import { getDefinitionByName, getQualifiedClassName, getQualifiedSuperclassName } from './reflection';

beforeAll(codecReady);

test('the contract has as many symbols, scripts and scripted classes as the game', () => {
  const rows = Object.values(symbols);
  const scripts = rows.flatMap(({ scripts: text = '' }) =>
    [...text.matchAll(/(\d+)(?:-(\d+))?[.>:]/g)].map(([, first, last = first]) => Number(last) - Number(first) + 1),
  );
  const counts = [
    rows.length,
    Object.keys(timelineSymbols).length - badges.length,
    rows.filter(row => row.scripts).length,
    scripts.reduce((sum, count) => sum + count, 0),
  ];
  expect(counts, 'None may get lost. If you have added some, write the new figures here').toEqual([311, 39, 141, 539]);
});

test('placed symbols are there, and named by the contract', () => {
  const known = { ...symbols, ...timelineSymbols };
  const missing = (children: Record<string, Child>): string[] =>
    Object.values(children).flatMap(child =>
      typeof child === 'object' ? missing(child) : child.startsWith('=') && !(child.slice(1) in known) ? [child] : [],
    );
  expect(Object.values(known).flatMap(({ children = {} }) => missing(children))).toEqual([]);
});

const screens = Object.keys(import.meta.glob('../screens/*.ts'));

test.skipIf(screens.length === 0)('every class that a symbol extends is there', () => {
  const bases = new Set(Object.values(symbols).map(({ base }) => base));
  const missing = [...bases].filter(base => !definitionOf(base.startsWith('Game.') ? `${gameHash}.${base}` : base));
  expect(missing).toEqual([]);
});

describe('the class of a symbol', () => {
  const clipOf = (movie: Movie, name: 'ARCHER' | 'cursor_spell_mc' | 'WARRIOR') =>
    movie.link(
      name,
      movie.clip(clip => {
        const { frames, labels = {} } = symbols[name];
        for (let frame = 1; frame <= frames; frame++) {
          for (const [label, at] of Object.entries(labels)) if (at === frame) clip.label(label);
          clip.frame();
        }
      }),
    );

  test('sends its clip where the frame scripts say', () => {
    const movie = new Movie({ width: 9, height: 9, frameRate: 21 });
    clipOf(movie, 'ARCHER');
    clipOf(movie, 'cursor_spell_mc');
    const { stage, pass } = play(movie);
    const archer = create<MovieClip>('ARCHER');
    const cursor = create<MovieClip>('cursor_spell_mc');
    stage.addChild(archer);
    stage.addChild(cursor);
    pass(29);
    expect([archer.currentFrame, archer.currentLabel]).toEqual([1, 'standby']);
    for (const [label, after, frame] of [
      ['attack', 51, 1],
      ['fly', 9, 131],
      ['win', 21, 176],
      ['dead', 99, 260],
      ['stand', 5, 6],
    ] as const) {
      archer.gotoAndPlay(label);
      pass(after);
      expect([label, archer.currentFrame]).toEqual([label, frame]);
    }
    cursor.gotoAndPlay('disable');
    pass(8);
    expect(cursor.currentFrame).toBe(22);
  });

  test('has a record with its bases, frame methods and declared children', () => {
    expect(JSON.parse(JSON.stringify(getClassInfo(`${gameHash}::confirm_dialog_ok_mc`)))).toEqual({
      t: 'class',
      n: `${gameHash}::confirm_dialog_ok_mc`,
      id: 1,
      bs: ['flash.__native.format.swf.instance::MovieClip', 'Object'],
      fa: {
        tr: {
          c: null,
          v: Object.entries({
            btn_ok: 'flash.display::SimpleButton',
            desc: 'flash.text::TextField',
            title: 'flash.text::TextField',
          }).map(([n, t]) => ({ a: 'readwrite', t, b: `${gameHash}::confirm_dialog_ok_mc`, n })),
        },
      },
    });
    const { fa } = getClassInfo(`${gameHash}::WARRIOR`)!;
    const frames = [60, 94, 126, 141, 149, 159, 185, 202, 247];
    expect(fa.pr!.m!.map(({ n, r }) => [n, r])).toEqual(frames.map(frame => [`frame${frame}`, '*']));
  });
});

test('the game finds its classes by the names that they have in its movie', () => {
  embedLibrary({ name: 'game', movie: { path: 'game.swf', hash: gameHash } });
  const names = ['cover_mc', 'Thornwatch_fla.logo2_4', 'flash.display::MovieClip'];
  expect(names.map(name => getQualifiedClassName(getDefinitionByName(name)))).toEqual([
    'cover_mc',
    'Thornwatch_fla::logo2_4',
    'flash.display::MovieClip',
  ]);
  const domain = getDefinitionByName('__internal.flash.system.ApplicationDomain');
  expect([getQualifiedClassName(domain), getQualifiedSuperclassName(domain)]).toEqual([
    'flash.system::ApplicationDomain',
    'flash.system::ApplicationDomain',
  ]);
  const shared = getClassInfo(`${gameHash}.__internal.flash.system::ApplicationDomain`)!;
  expect(shared.tr!.a!.map(({ n, a }) => [n, a])).toEqual([
    ['currentDomain', 'readonly'],
    ['MIN_DOMAIN_MEMORY_LENGTH', 'readonly'],
  ]);
  expect(() => getDefinitionByName('com.quillfenlab.Nothing')).toThrow(
    'Variable com.quillfenlab.Nothing is not defined.',
  );
  expect(() => getDefinitionByName(null)).toThrow('Argument name cannot be null.');
});

test('the partner is the same, whatever the page', () => {
  expect([Partner.bundleID, Partner.P_SERVICE_PROVIDER]).toEqual(['part.brindlemoor.mymarblekeep', 'other']);
});
