/** ActionScript's reflection: what `describeType` tells of a value or class. */
import { classNameOf, isClass, type MetaTag } from '../../kernel/class';
import { getClassInfo, type ClassInfo, type Member, type Parameter, type Traits } from '../../kernel/classInfo';
import { XML } from '../xml/XML';

/**
 * The flags are bits to be joined with `|`. Those that ask for lists take effect only together
 * with `INCLUDE_TRAITS` or `INCLUDE_PRIVATES`; without these two a description holds just the name
 * and the three booleans.
 */
export const HIDE_NSURI_METHODS = 0x0001;
export const INCLUDE_BASES = 0x0002;
export const INCLUDE_INTERFACES = 0x0004;
export const INCLUDE_VARIABLES = 0x0008;
export const INCLUDE_ACCESSORS = 0x0010;
export const INCLUDE_METHODS = 0x0020;
export const INCLUDE_METADATA = 0x0040;
export const INCLUDE_CONSTRUCTOR = 0x0080;
export const INCLUDE_TRAITS = 0x0100;
/**
 * Describes a class by its instances; for null or undefined the result is then null.
 */
export const USE_ITRAITS = 0x0200;
/**
 * Ends the walk up the bases at `Object`: its name is still listed, its members are not.
 */
export const HIDE_OBJECT = 0x0400;
export const INCLUDE_PRIVATES = 0x0800;
/** What `describeType` of `flash.utils` shows. */
export const FLASH10_FLAGS =
  INCLUDE_BASES |
  INCLUDE_INTERFACES |
  INCLUDE_VARIABLES |
  INCLUDE_ACCESSORS |
  INCLUDE_METHODS |
  INCLUDE_METADATA |
  INCLUDE_CONSTRUCTOR |
  INCLUDE_TRAITS |
  HIDE_NSURI_METHODS |
  HIDE_OBJECT;

/**
 * `traits` is missing without `INCLUDE_TRAITS`; when the value described is null or undefined, it
 * is null instead. `privates` appears only with `INCLUDE_PRIVATES`. Descriptions of classes are
 * shared through a cache, so callers must not change them.
 */
export interface TypeDescription {
  name: string;
  isStatic: boolean;
  isFinal: boolean;
  isDynamic: boolean;
  traits?: TraitsDescription | null;
  privates?: TraitsDescription;
}

/**
 * A null list was not asked for or, with variables and methods, may have been empty. Accessors,
 * interfaces and bases that were asked for stay empty lists.
 */
export interface TraitsDescription {
  variables: MemberDescription[] | null;
  accessors: MemberDescription[] | null;
  methods: MemberDescription[] | null;
  interfaces: string[] | null;
  bases: string[] | null;
  metadata: MetadataDescription[] | null;
  constructor?: ParameterDescription[] | null;
}

export interface MemberDescription {
  name: string;
  declaredBy: string;
  type?: string;
  access?: string;
  returnType?: string;
  parameters?: ParameterDescription[];
  metadata: MetadataDescription[] | null;
  uri?: string | null;
}

export interface ParameterDescription {
  type: string;
  optional: boolean;
}

export interface MetadataDescription {
  name: string;
  content: string;
  value: { key: string; value: string }[];
}

/** The qualified name of a value's class, or of the class that the value is. */
export function qualifiedClassName(value: unknown): string {
  if (value === null) return 'null';
  if (value === undefined) return 'void';
  // Only whole numbers in the signed 32-bit range survive `| 0`: 5 is an int, while 0.5, NaN and
  // 4294967295, which becomes -1, go on to `classNameOf`.
  if (typeof value === 'number' && value === (value | 0)) return 'int';
  return classNameOf(value) ?? 'Object';
}

/** The qualified name of the base of a value's class, or null. */
export function qualifiedSuperclassName(value: unknown): string | null {
  const info = value === null || value === undefined ? null : getClassInfo(qualifiedClassName(value));
  return info?.bs?.[0] ?? null;
}

/**
 * Two underscores, 32 lower-case letters or digits, perhaps `.__internal`, then a dot or `::`. A
 * name that has `Game::Hero` after such a prefix is cut down to `Game::Hero`; one with fewer
 * characters after the underscores stays whole.
 */
const movieName = /^__[0-9a-z]{32}(?:\.__internal)?(?:\.|::)/;

/** A name as content sees it: without the hash name of the movie that the class belongs to. */
const stripMovieName = (name: string): string => name.replace(movieName, '');

/**
 * Finished descriptions by class name, flags and side. Unknown classes are not entered, so a
 * record that arrives later is still found.
 */
const described = new Map<string, TypeDescription>();

/** The description of a value's class, or of the class that the value is; null when nothing is known of it. */
export function describeTypeJSON(value: unknown, flags: number): TypeDescription | null {
  if (value === null || value === undefined) {
    if (flags & USE_ITRAITS) return null;
    const listed = (flag: number): [] | null => (flags & flag ? [] : null);
    const nothing = { variables: null, accessors: null, constructor: null, methods: null };
    const lists = {
      metadata: listed(INCLUDE_METADATA),
      interfaces: listed(INCLUDE_INTERFACES),
      bases: listed(INCLUDE_BASES),
    };
    const traits = flags & INCLUDE_TRAITS ? { ...nothing, ...lists } : null;
    return { name: 'null', isStatic: false, isFinal: true, isDynamic: false, traits };
  }
  const name = qualifiedClassName(value);
  const info = getClassInfo(name);
  if (!info) return null;
  // An instance, or a class under `USE_ITRAITS`, gets the instance side; both share one cache
  // entry when the flags are equal.
  const isStatic = isClass(value) && !(flags & USE_ITRAITS);
  const key = `${name} ${flags} ${isStatic}`;
  let result = described.get(key);
  if (result) return result;
  result = {
    name: stripMovieName(info.n),
    isStatic,
    isFinal: isStatic || !!info.if,
    isDynamic: isStatic || !!info.id,
  };
  if (flags & INCLUDE_TRAITS) result.traits = describeSide(info, flags, isStatic, true);
  if (flags & INCLUDE_PRIVATES) result.privates = describeSide(info, flags, isStatic, false);
  described.set(key, result);
  return result;
}

/** One side of a class, with what it inherits. The nearest declaration of a name counts. */
function describeSide(info: ClassInfo, flags: number, isStatic: boolean, isPublic: boolean): TraitsDescription {
  const listed = <T>(flag: number): T[] | null => (flags & flag ? [] : null);
  const withTags = !!(flags & INCLUDE_METADATA);
  // Metadata, constructor and interfaces are filled in for the public instance side alone.
  const isShown = !isStatic && isPublic;
  const result: TraitsDescription = {
    variables: listed(INCLUDE_VARIABLES),
    accessors: listed(INCLUDE_ACCESSORS),
    methods: listed(INCLUDE_METHODS),
    interfaces: listed(INCLUDE_INTERFACES),
    bases: listed(INCLUDE_BASES),
    metadata: isShown && withTags ? (info.fa.tr.d ?? []).map(describeTag) : [],
    // An own member even when it is not given: every object inherits a `constructor`.
    constructor: isShown && flags & INCLUDE_CONSTRUCTOR ? (info.fa.tr.c?.map(describeParameter) ?? null) : undefined,
  };
  // Goes from the class itself along the first base of each record, until a record names no base
  // or the base is not found.
  for (let current: ClassInfo | null = info; current; current = current.bs?.[0] ? getClassInfo(current.bs[0]) : null) {
    if (current !== info && !isStatic) result.bases?.push(stripMovieName(current.n));
    // Comes after the name was added to `bases` and before the members are collected; this order
    // decides what `HIDE_OBJECT` hides.
    if (current.n === 'Object' && flags & HIDE_OBJECT) break;
    // Static members stand in the record itself, those of instances under `fa`; `tr` holds the
    // public ones and `pr` the private.
    const holder: { tr?: Traits; pr?: Traits } = isStatic ? current : current.fa;
    const traits = isPublic ? holder.tr : holder.pr;
    collect(result.variables, traits?.v, withTags);
    collect(result.accessors, traits?.a, withTags);
    collect(result.methods, traits?.m, withTags);
    // Each name goes in front, so interfaces of bases come before those of subclasses. With [A, B]
    // on the class and [C] on its base the list becomes [C, B, A].
    if (isShown && result.interfaces)
      for (const name of current.in ?? []) if (!result.interfaces.includes(name)) result.interfaces.unshift(name);
  }
  if (isStatic && isPublic) {
    if (flags & HIDE_OBJECT) result.accessors?.push({ ...prototypeAccessor });
    // The loop adds no bases to the static side, because a class as a value is a `Class`.
    result.bases?.push('Class', 'Object');
  }
  // Must follow the walk, as `collect` skips null lists.
  if (!result.methods?.length) result.methods = null;
  if (!result.variables?.length) result.variables = null;
  return result;
}

const prototypeAccessor: MemberDescription = {
  name: 'prototype',
  type: '*',
  access: 'readonly',
  metadata: null,
  uri: null,
  declaredBy: 'Class',
};

function collect(list: MemberDescription[] | null, members: readonly Member[] | undefined, withTags: boolean): void {
  for (const member of (list && members) || []) {
    // The walk starts at the class itself, so an override is already listed when the base's member
    // comes. Names are compared within one list only.
    if (list!.some(({ name }) => name === member.n)) continue;
    const result: MemberDescription = {
      name: member.n,
      declaredBy: member.b,
      metadata: withTags ? (member.d ?? []).map(describeTag) : [],
    };
    if (member.t !== undefined) result.type = stripMovieName(member.t);
    if (member.a !== undefined) result.access = member.a;
    if (member.r !== undefined) {
      result.returnType = stripMovieName(member.r);
      result.parameters = (member.p ?? []).map(describeParameter);
    }
    list!.push(result);
  }
}

/**
 * Unlike `type` and `returnType` of members, this type is not passed through `stripMovieName`.
 */
const describeParameter = ({ t, o }: Parameter): ParameterDescription => ({ type: t, optional: !!o });

const describeTag = ({ n, c = '', v = [] }: MetaTag): MetadataDescription => ({
  name: n,
  content: c,
  value: v.map(({ k, v: value }) => ({ key: k, value })),
});

const entities: Record<string, string> = { '&': '&amp;', '<': '&lt;', '>': '&gt;', '"': '&quot;' };

/**
 * Writes one element. Attributes that are null or undefined are left out, while false is written.
 * Values are escaped, so an ampersand cannot break the XML, but children are inserted as they are
 * and must be finished markup.
 */
function markup(name: string, attributes: Record<string, unknown>, children: readonly string[] = []): string {
  const list = Object.entries(attributes).filter(([, value]) => value !== undefined && value !== null);
  const written = list.map(([key, value]) => ` ${key}="${String(value).replace(/[&<>"]/g, c => entities[c]!)}"`);
  return `<${name}${written.join('')}${children.length ? `>${children.join('')}</${name}>` : '/>'}`;
}

const parametersMarkup = (parameters: readonly ParameterDescription[] = []): string[] =>
  parameters.map(({ type, optional }, i) => markup('parameter', { index: i + 1, type, optional }));

/**
 * The `content` of a tag does not appear in the XML.
 */
const metadataMarkup = (tags: readonly MetadataDescription[] | null): string[] =>
  (tags ?? []).map(({ name, value }) =>
    markup(
      'metadata',
      { name },
      value.map(({ key, value: text }) => markup('arg', { key, value: text })),
    ),
  );

/** Appends the elements of a side to an XML element: first what the class is, then its members by kind, then its metadata. */
function describeTraits(xml: XML, traits: TraitsDescription): void {
  // Without parameters to tell of, `constructor` is null or undefined and no element is written;
  // an empty list still gives one. Read-only variables become `constant` elements, which is all
  // that the XML tells of a variable's access.
  const { bases, interfaces, variables, accessors, methods, metadata, constructor: parameters } = traits;
  const elements = [
    ...(bases ?? []).map(type => markup('extendsClass', { type })),
    ...(interfaces ?? []).map(type => markup('implementsInterface', { type })),
    ...(parameters ? [markup('constructor', {}, parametersMarkup(parameters))] : []),
    ...(variables ?? []).map(({ name, type, access, uri, metadata: tags }) =>
      markup(access === 'readonly' ? 'constant' : 'variable', { name, type, uri }, metadataMarkup(tags)),
    ),
    ...(accessors ?? []).map(({ name, access, type, declaredBy, uri, metadata: tags }) =>
      markup('accessor', { name, access, type, declaredBy, uri }, metadataMarkup(tags)),
    ),
    ...(methods ?? []).map(({ name, declaredBy, returnType, parameters: list, uri, metadata: tags }) =>
      markup('method', { name, declaredBy, returnType, uri }, [...parametersMarkup(list), ...metadataMarkup(tags)]),
    ),
    ...metadataMarkup(metadata),
  ];
  for (const element of elements) xml.appendChild(new XML(element));
}

/**
 * The XML description of a value. That of a class tells of its class side, and within `factory` of its instances.
 */
export function describeType(value: unknown, flags: number): unknown {
  const type = describeTypeJSON(value, flags);
  if (!type) return null;
  const { name, isDynamic, isFinal, isStatic, traits } = type;
  // The nearest base, or `Class` for a class as a value. When bases were not asked for it is
  // undefined, and `markup` leaves the attribute out.
  const base = traits?.bases?.[0];
  const xml = new XML(markup('type', { name, base, isDynamic, isFinal, isStatic }));
  if (traits) describeTraits(xml, traits);
  const instance = isStatic ? describeTypeJSON(value, flags | USE_ITRAITS) : null;
  if (instance?.traits) {
    const factory = new XML(markup('factory', { type: instance.name }));
    describeTraits(factory, instance.traits);
    xml.appendChild(factory);
  }
  return xml;
}
