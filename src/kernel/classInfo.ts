/** What is known of every definition: its kind, bases, interfaces and members with their types. */
import {
  declaredBeside,
  definitions,
  dotted,
  gameHash,
  isClass,
  recordOf,
  registrations,
  type Class,
  type Interface,
  type Kind,
  type MetaTag,
  type Registration,
} from './class';
import { withMembersOf, type ClassRecord, type MemberRecord } from './record';
import { topLevelRecords, type TopLevelRecord } from './topLevel';

export interface ClassInfo {
  /** Kind. */
  t: Kind;
  /** Qualified name. */
  n: string;
  /** Final, dynamic. */
  if?: 1;
  id?: 1;
  /** Bases, nearest first. */
  bs?: string[];
  /** Interfaces. */
  in?: string[];
  /** The instance side: public and other members. */
  fa: { tr: Traits; pr?: Traits };
  /** The class side: public and other members. */
  tr?: Traits;
  pr?: Traits;
}

export interface Traits {
  /** Parameters of the constructor. */
  c?: Parameter[] | null;
  /** Variables, methods, accessors; metadata of the class itself. */
  v?: Member[];
  m?: Member[];
  a?: Member[];
  d?: readonly MetaTag[];
}

export interface Parameter {
  t: string;
  o?: 1;
}

export interface Member {
  n: string;
  /** The class that declares it. */
  b: string;
  /** Type and access of variables and accessors. */
  t?: string;
  a?: string;
  /** Result and parameters of methods. */
  r?: string;
  p?: Parameter[];
  d?: readonly MetaTag[];
}

const parameter = (type: string): Parameter => (type.endsWith('?') ? { t: type.slice(0, -1), o: 1 } : { t: type });

/** Reflection is silent about further arguments of any number. */
const parameters = (types: readonly string[]): Parameter[] => types.filter(type => type !== '...').map(parameter);

/** Sorts the members of one side into public and other ones. */
function traitsOf(
  record: MemberRecord,
  owner: string,
  tags: Registration['spec']['memberMeta'] = {},
): [Traits, Traits] {
  const sides: [Traits, Traits] = [{}, {}];
  const add = (kind: 'v' | 'm' | 'a', name: string, rest: Partial<Member>): void => {
    const side = sides[record.hidden?.includes(name) ? 1 : 0];
    const tagged = Object.prototype.hasOwnProperty.call(tags, name) ? { d: tags[name] } : {};
    (side[kind] ??= []).push({ n: name, b: owner, ...rest, ...tagged });
  };
  const addTyped = (kind: 'v' | 'a', list: Record<string, string> = {}): void => {
    for (const [name, text] of Object.entries(list)) {
      const [access, type] = text.includes(' ') ? text.split(' ') : ['readwrite', text];
      add(kind, name, { t: type, a: access });
    }
  };
  addTyped('v', record.fields);
  for (const [name, [result, ...types]] of Object.entries(record.methods ?? {})) {
    const p = parameters(types);
    add('m', name, p.length ? { r: result, p } : { r: result });
  }
  addTyped('a', record.accessors);
  return sides;
}

const filled = (traits: Traits): Traits | undefined => (Object.keys(traits).length ? traits : undefined);

/**
 * The registered classes that a class extends. What it inherits from the page's own classes ends with "Object". Classes of the game
 * name the nearest one only.
 */
function basesOf(cls: Class, name: string): string[] {
  const names: string[] = [];
  for (let base = Object.getPrototypeOf(cls.prototype)?.constructor; base;) {
    const known = registrations.get(base)?.name;
    if (known !== undefined) names.push(known);
    base = Object.getPrototypeOf(base.prototype)?.constructor;
  }
  return name.startsWith(gameHash) && names.length > 1 ? [names[0]!, 'Object'] : names;
}

function interfaceNames(types: readonly Interface[], names = new Set<string>()): string[] {
  for (const type of types) {
    names.add(type.__className);
    interfaceNames(type.__bases, names);
  }
  return [...names];
}

/** A class may extend one that a factory made for it: `class Point extends record([…])`. The members given are its own. */
function withFactoryMembers(definition: unknown, own: ClassRecord): ClassRecord {
  const record = withMembersOf(declaredBeside(definition), own);
  const base = isClass(definition) ? Object.getPrototypeOf(definition) : null;
  return !base || registrations.has(base) ? record : withFactoryMembers(base, record);
}

function describe(definition: unknown, registration: Registration): ClassInfo {
  const { name, kind, spec } = registration;
  const members = withFactoryMembers(definition, recordOf(registration));
  const [shared, own] = traitsOf(members, name, spec.memberMeta);
  const constants = Object.entries(spec.constants ?? {}).map(([constant, value]) => [
    constant,
    `readonly ${typeof value === 'string' ? 'String' : (spec.constantType ?? 'uint')}`,
  ]);
  const statics = { ...members.static, fields: { ...Object.fromEntries(constants), ...members.static?.fields } };
  const [staticShared, staticOwn] = traitsOf(statics, name, spec.memberMeta);
  const interfaces = interfaceNames(spec.implements ?? []);
  return {
    t: kind,
    n: name,
    if: spec.final ? 1 : undefined,
    id: spec.dynamic ? 1 : undefined,
    bs: kind === 'class' ? basesOf(definition as Class, name) : kind === 'function' ? ['Function'] : undefined,
    in: interfaces.length ? interfaces : undefined,
    fa: { tr: { c: members.new ? parameters(members.new) : null, ...shared, d: spec.meta }, pr: filled(own) },
    tr: filled(staticShared),
    pr: filled(staticOwn),
  };
}

/** Reads the members of a top-level record: "name", "name:Type" or "name(Type,Type?):Type". */
function memberRecord({ fields, constants, accessors, getters, methods }: TopLevelRecord): MemberRecord {
  const read = (text = ''): [string, string, string[]][] =>
    text
      .split(/\s+/)
      .filter(Boolean)
      .map(member => {
        const [, name, list, type] = /^([\w$]+)(?:\((.*)\))?(?::(.+))?$/.exec(member)!;
        return [name!, type ?? '*', list ? list.split(',') : []];
      });
  const typed = (text: string | undefined, access = ''): Record<string, string> =>
    Object.fromEntries(read(text).map(([name, type]) => [name, access + type]));
  return {
    fields: { ...typed(constants, 'readonly '), ...typed(fields) },
    accessors: { ...typed(accessors), ...typed(getters, 'readonly ') },
    methods: Object.fromEntries(read(methods).map(([name, type, list]) => [name, [type, ...list]])),
  };
}

function describeTopLevel(name: string, entry: TopLevelRecord): ClassInfo {
  const [shared] = traitsOf(memberRecord(entry), name);
  const [side] = traitsOf(memberRecord(entry.static ?? {}), name);
  return {
    t: entry.kind ?? 'class',
    n: name,
    if: entry.final ? 1 : undefined,
    id: entry.dynamic ? 1 : undefined,
    bs: 'bases' in entry ? entry.bases?.slice() : ['Object'],
    in: entry.implements?.slice(),
    fa: { tr: { c: entry.new ? entry.new.split(',').map(parameter) : null, ...shared } },
    tr: filled(side),
  };
}

/** Records that scripts bring along which are fetched at run time: qualified name → JSON of a ClassInfo. */
export const classInfo: Record<string, string> = Object.create(null);

const parsed = new Map<string, ClassInfo>();
const derived = new Map<string, ClassInfo | null>();

/** The record of a qualified name, or null. */
export function getClassInfo(name: string): ClassInfo | null {
  const brought = classInfo[name];
  if (brought !== undefined) {
    if (!parsed.has(brought)) parsed.set(brought, JSON.parse(brought) as ClassInfo);
    return parsed.get(brought)!;
  }
  let info = derived.get(name);
  if (info) return info;
  const definition = definitions.get(dotted(name));
  const registration = registrations.get(definition);
  if (topLevelRecords[name]) info = describeTopLevel(name, topLevelRecords[name]);
  else if (registration?.name === name) info = describe(definition, registration);
  else return null;
  derived.set(name, info);
  return info;
}

const tables = new Map<unknown, ReadonlyMap<string, string>>();

/**
 * The members that a class and its bases declare, with their types; methods have an empty one. Also known as the class's
 * `__classMembers`.
 */
export function memberTypes(cls: unknown): ReadonlyMap<string, string> {
  let table = tables.get(cls) as Map<string, string> | undefined;
  if (table) return table;
  table = new Map();
  const visited = new Set<string>();
  let name = registrations.get(cls)?.name;
  while (name !== undefined && !visited.has(name)) {
    visited.add(name);
    const info = getClassInfo(name);
    for (const { v = [], m = [], a = [] } of info?.fa ? [info.fa.pr ?? {}, info.fa.tr] : [])
      for (const member of [...v, ...m, ...a]) table.set(member.n, member.t ?? '');
    name = info?.fa ? info.bs?.[0] : undefined;
  }
  for (const marker of ['constructor', 'prototype', '__extends', '__className']) table.set(marker, '*');
  tables.set(cls, table);
  return table;
}
