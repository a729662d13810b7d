/*
 * Checks the tables of files and fonts against the movies that they serve. Importing `./libraries`
 * fills them, which must happen before the body runs, because `test.each` reads its cases while
 * the tests are still being collected.
 */
import { files, fonts, relation } from '../movies/embedded';
import './libraries';
import { beforeAll, expect, test } from 'vitest';
import { gameHash } from '../kernel/class';
import { ASMMemOwner } from '../kernel/codec/ASMMemOwner';
import { CPPFont } from '../kernel/codec/CPPFont';
import { codecReady } from '../kernel/codec/start';
import { withBlock } from '../kernel/codec/withBlock';
import { TagDefineSound } from '../swf/tags/soundTags';
import { TagDefineFont3 } from '../swf/tags/TagDefineFont';
import { load } from '../swf/testing/fixtures';

beforeAll(codecReady);

test.each(Object.keys(fonts))('%s writes the languages of its players', key => {
  // Every character in the list is a single UTF-16 unit, so `charCodeAt(0)` is its whole code.
  const missing = withBlock(fonts[key]!.load!(), ASMMemOwner.OWNER_FONT, address => {
    const font = new CPPFont(0);
    font.load(address);
    const characters = Array.from('Ag 059!%&@ÄÖÜßàçéñøœšž“”’–…€');
    const result = characters.filter(character => !font.getGlyph(character.charCodeAt(0)).found);
    font.delete();
    return result;
  });
  expect(missing).toEqual([]);
});

const movies = Object.values(relation.fragments).filter(hash => files[hash]?.load);

// The built files and the table of fonts are written apart. A text whose font has another key falls back to the device's in silence.
test.each(movies)('the fonts of the movie %s are embedded under its keys', hash => {
  const swf = load(files[hash]!.load!());
  const keys = swf._tags
    .filter(tag => tag instanceof TagDefineFont3)
    .map(({ fontName, characterId }) => `embedded|regular::${hash}|${characterId}|${fontName}`);
  // The keys of the table carry a prefix that ends in `}/`; what follows is compared with the key
  // built from the font's tag.
  const embedded = Object.keys(fonts).map(key => key.slice(key.indexOf('}/') + 2));
  expect(keys.filter(key => !embedded.includes(key))).toEqual([]);
});

test('each sound that the game leaves out of its movie is embedded beside it', () => {
  const game = files[gameHash]!;
  const swf = load(game.load!());
  const tags = swf._tags.filter(tag => tag instanceof TagDefineSound);
  const names = tags.map(({ characterId }) => swf.getSWFSymbol(characterId)!.name!);
  // Sorted, because order carries no meaning. A sound without a file fails, and so does a file
  // without a sound.
  expect(names.sort()).toEqual(Object.keys(game.sounds!).sort());
});
