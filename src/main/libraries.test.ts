import { fonts, relation } from '../movies/embedded';
import './libraries';
import { beforeAll, expect, test } from 'vitest';
import makeGame from '../../art/game/movie';
import makeControls from '../../art/libraries/controls/movie';
import makeGamepad from '../../art/libraries/Gamepad/movie';
import { gameHash } from '../kernel/class';
import { ASMMemOwner } from '../kernel/codec/ASMMemOwner';
import { CPPFont } from '../kernel/codec/CPPFont';
import { codecReady } from '../kernel/codec/start';
import { withBlock } from '../kernel/codec/withBlock';

beforeAll(codecReady);

test.each(Object.keys(fonts))('%s writes the languages of its players', key => {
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

test.each([
  ['controls', makeControls],
  ['Gamepad', makeGamepad],
])('the texts of "%s" find their font', (name, make) => {
  const keys = Object.keys(make().fontFiles(relation.fragments[`{${name}}/component/library.swf`]!));
  expect(keys).toHaveLength(1);
  expect(fonts).toHaveProperty([`{${name}}/${keys[0]}`]);
});

test("the texts of the game's movie find their fonts", () => {
  const keys = Object.keys(makeGame().fontFiles(gameHash));
  expect(keys).toHaveLength(2);
  for (const key of keys) expect(fonts).toHaveProperty([`{Thornwatch.swf}/${key}`]);
});
