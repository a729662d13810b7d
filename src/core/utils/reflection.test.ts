/*
 * Checks what reflection tells of classes, instances, null and registered functions, in its JSON
 * form and as XML. The classes below register themselves with the kernel in their static blocks,
 * and the expected records hold their declared types, bases and metadata. `Unit` brings the
 * different kinds of members: a constant, a variable, a read-only and a writable accessor, a
 * private field and a method. `Hero` inherits from it and adds a variable.
 */
import { expect, test } from 'vitest';
import { as3, as3interface, gameClass, register } from '../../kernel/class';
import { classInfo, getClassInfo, memberTypes } from '../../kernel/classInfo';
import { defineConstants } from '../../kernel/constants';
import { RangeError } from '../../kernel/errors';
import { int } from '../../kernel/types';
import type { XML } from '../xml/XML';
import * as r from './reflection';

interface Armed {
  readonly weapon: string;
}
const Armed = as3interface<Armed>('test::Armed');

class Unit implements Armed {
  static {
    as3(this, 'test::Unit', {
      implements: [Armed],
      dynamic: true,
      meta: [{ n: 'Event', v: [{ k: 'name', v: 'hit' }] }],
    });
  }
  static readonly MAX: int = 3;
  declare life: int;
  private _rank: uint = 0;
  constructor(life?: int) {
    this.life = life ?? 1;
  }
  get weapon(): string {
    return 'sword';
  }
  get rank(): uint {
    return this._rank;
  }
  set rank(value: uint) {
    this._rank = value;
  }
  hit(by: Unit | null, strength = 1): void {}
}

class Hero extends Unit {
  static {
    gameClass(this, 'Game::Hero', { final: true });
  }
  /**
   * `declare` emits no field and nothing assigns this one, so instances lack the property; the
   * description lists it all the same.
   */
  declare friend: Hero;
}

const all = r.FLASH10_FLAGS | r.INCLUDE_PRIVATES;

test('a class is described with its members, their types and its bases', () => {
  const hero = r.describeTypeJSON(new Hero(), all)!;
  // `Hero` is not dynamic although its base is: the flag is not inherited.
  expect(hero).toMatchObject({ name: 'Game::Hero', isStatic: false, isFinal: true, isDynamic: false });
  // Own members come before those of the base. `declaredBy` keeps the movie's hash name, while
  // `name` and `type` lose it. `constructor` is null since `Hero` declares none of its own,
  // although that of `Unit` has an optional parameter.
  expect(hero.traits).toMatchObject({
    bases: ['test::Unit', 'Object'],
    interfaces: ['test::Armed'],
    constructor: null,
    variables: [
      {
        name: 'friend',
        type: 'Game::Hero',
        access: 'readwrite',
        declaredBy: expect.stringMatching(/^__\w{32}\.Game::Hero$/),
      },
      { name: 'life', type: 'int', declaredBy: 'test::Unit' },
    ],
    accessors: [
      { name: 'weapon', type: 'String', access: 'readonly' },
      { name: 'rank', type: 'uint', access: 'readwrite' },
    ],
    methods: [
      {
        name: 'hit',
        returnType: 'void',
        parameters: [
          { type: 'test::Unit', optional: false },
          { type: 'Number', optional: true },
        ],
      },
    ],
  });
  expect(hero.privates!.variables).toMatchObject([{ name: '_rank', type: 'uint' }]);
  // A second instance yields the very same object, since descriptions are kept by class name and
  // flags.
  expect(r.describeTypeJSON(new Hero(), all)).toBe(hero);
});

test('the class itself has a description of its own', () => {
  const unit = r.describeTypeJSON(Unit, all)!;
  // A class as a value counts as final and dynamic, whatever its instances are.
  expect(unit).toMatchObject({ name: 'test::Unit', isStatic: true, isFinal: true, isDynamic: true });
  expect(unit.traits).toMatchObject({ bases: ['Class', 'Object'], variables: [{ name: 'MAX', access: 'readonly' }] });
  expect(unit.traits!.accessors!.map(({ name }) => name)).toEqual(['prototype']);
  // With `USE_ITRAITS` the same class is described by its instances, so `isDynamic` now comes from
  // the registration.
  expect(r.describeTypeJSON(Unit, all | r.USE_ITRAITS)).toMatchObject({ isStatic: false, isDynamic: true });
  expect(r.describeTypeJSON(Unit, all | r.USE_ITRAITS)!.traits!.metadata).toEqual([
    { name: 'Event', content: '', value: [{ key: 'name', value: 'hit' }] },
  ]);
});

test('null, numbers, top-level types and families', () => {
  const lists = r.INCLUDE_TRAITS | r.INCLUDE_BASES;
  // Bases were asked for and are an empty list; interfaces were not and are null.
  expect(r.describeTypeJSON(null, lists)!.traits).toMatchObject({ bases: [], interfaces: null, variables: null });
  expect(r.describeTypeJSON(null, lists | r.USE_ITRAITS)).toBe(null);
  expect(r.describeTypeJSON(int, all)!.traits!.variables!.map(({ name }) => name)).toEqual(['MAX_VALUE', 'MIN_VALUE']);
  // 5 is an int and 0.5 a Number: the value decides, not a declared type.
  expect([5, 0.5, 'a', [], {}, null, () => 0].map(r.qualifiedClassName)).toEqual(
    ['int', 'Number', 'String', 'Array', 'Object', 'null', 'Function'], // prettier-ignore
  );
  expect(r.qualifiedSuperclassName(new Hero())).toBe('test::Unit');
  expect(r.qualifiedSuperclassName({})).toBe(null);
  const Speed = defineConstants('test::Speed', { SLOW: 'slow', LIMIT: 4 });
  expect(r.describeTypeJSON(Speed, all)!.traits!.variables).toMatchObject([{ type: 'String' }, { type: 'int' }]);
  const run = (): void => {};
  register(run, 'test::run');
  expect(getClassInfo('test::run')).toMatchObject({ t: 'function', bs: ['Function'] });
  expect(getClassInfo('test::Armed')).toMatchObject({
    t: 'interface',
    fa: { tr: { a: [{ n: 'weapon', t: 'String' }] } },
  });
  expect(getClassInfo('test::Nobody')).toBe(null);
});

test('the table of members reaches over all bases', () => {
  // A method has an empty type in this table; `life`, `_rank` and `hit` all come from `Unit`.
  expect(Object.fromEntries(memberTypes(Hero))).toMatchObject({
    life: 'int',
    _rank: 'uint',
    hit: '',
    constructor: '*',
  });
  expect([...memberTypes(RangeError).keys()]).toEqual(
    expect.arrayContaining(['message', 'name', 'errorID', 'getStackTrace', 'toString']),
  );
});

test('a record that a fetched script brings counts', () => {
  // Records may be added as JSON text; `getClassInfo` hands out the parsed form.
  classInfo['test::Fetched'] = '{"t":"class","n":"test::Fetched","bs":["Object"],"fa":{"tr":{"c":null}}}';
  expect(getClassInfo('test::Fetched')!.bs).toEqual(['Object']);
});

test('describeType writes XML', () => {
  const xml = r.describeType(new Unit(), r.FLASH10_FLAGS) as XML;
  // Line breaks and indentation go, so that the markup compares as one string. `MAX` is missing
  // because the description of an instance shows no static members.
  expect(xml.toXMLString().replace(/\n */g, '')).toBe(
    '<type name="test::Unit" base="Object" isDynamic="true" isFinal="false" isStatic="false">' +
      '<extendsClass type="Object"/>' +
      '<implementsInterface type="test::Armed"/>' +
      '<constructor><parameter index="1" type="int" optional="true"/></constructor>' +
      '<variable name="life" type="int"/>' +
      '<accessor name="weapon" access="readonly" type="String" declaredBy="test::Unit"/>' +
      '<accessor name="rank" access="readwrite" type="uint" declaredBy="test::Unit"/>' +
      '<method name="hit" declaredBy="test::Unit" returnType="void"><parameter index="1" type="test::Unit" optional="false"/>' +
      '<parameter index="2" type="Number" optional="true"/></method>' +
      '<metadata name="Event"><arg key="name" value="hit"/></metadata></type>',
  );
});
