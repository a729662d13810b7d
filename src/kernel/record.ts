/** What reflection knows of a registered class: its members with their types, registered classes by their qualified names. */
export interface ClassRecord extends MemberRecord {
  /** Types of the constructor's parameters; an optional one ends with "?". */
  new?: string[];
  static?: MemberRecord;
}

export interface MemberRecord {
  /** Member name → type; "readonly " stands before the type of a constant. */
  fields?: Record<string, string>;
  /** Member name → result type, then the types of the parameters; an optional one ends with "?". */
  methods?: Record<string, string[]>;
  /** Member name → type; "readonly " or "writeonly " stands before it where the other half is missing. */
  accessors?: Record<string, string>;
  /** Names of the members above that are not public. */
  hidden?: string[];
}

/** The record of a class that also counts the members of its base as its own. */
export const withMembersOf = (base: ClassRecord, own: ClassRecord): ClassRecord => ({
  ...joined(base, own),
  new: own.new ?? base.new,
  static: joined(base.static, own.static),
});

const joined = (base: MemberRecord = {}, own: MemberRecord = {}): MemberRecord => ({
  fields: { ...base.fields, ...own.fields },
  methods: { ...base.methods, ...own.methods },
  accessors: { ...base.accessors, ...own.accessors },
  hidden: [...(base.hidden ?? []), ...(own.hidden ?? [])],
});

/**
 * The text of a record, as the build writes it into the page for each class that is declared, and as `as3` keeps it until somebody
 * asks. Most of the page's classes have one, so it is short: "uint,String?|name=String -_id=!uint run(void,int side:String|ONE=!int"
 * are the constructor's parameters, the members of objects, and those of the class.
 */
export const writeRecord = (record: ClassRecord): string =>
  [record.new?.join() ?? '', writeMembers(record), writeMembers(record.static ?? {})].join('|').replace(/\|+$/, '');

/** A member begins with "-" if it is not public, and its type with "!" if it can only be read, "^" if only written. */
const member = /(-?)([^\s=(:]+)([=(:])(\S*)/g;
const accesses: Readonly<Record<string, string>> = { '!': 'readonly ', '^': 'writeonly ' };

function writeMembers({ fields = {}, methods = {}, accessors = {}, hidden = [] }: MemberRecord): string {
  const write = (name: string, sign: string, type: string): string =>
    (hidden.includes(name) ? '-' : '') + name + sign + type.replace('readonly ', '!').replace('writeonly ', '^');
  return [
    ...Object.entries(fields).map(([name, type]) => write(name, '=', type)),
    ...Object.entries(methods).map(([name, types]) => write(name, '(', types.join())),
    ...Object.entries(accessors).map(([name, type]) => write(name, ':', type)),
  ].join(' ');
}

export function readRecord(text: string): ClassRecord {
  const [parameters, own = '', shared = ''] = text.split('|');
  const record: ClassRecord = readMembers(own);
  if (parameters) record.new = parameters.split(',');
  if (shared) record.static = readMembers(shared);
  return record;
}

function readMembers(text: string): MemberRecord {
  const record: MemberRecord = {};
  for (const [, isHidden, name, sign, types] of text.matchAll(member) as Iterable<string[]>) {
    const type = types!.replace(/^[!^]/, access => accesses[access]!);
    if (sign === '(') (record.methods ??= {})[name!] = type.split(',');
    else (record[sign === '=' ? 'fields' : 'accessors'] ??= {})[name!] = type;
    if (isHidden) (record.hidden ??= []).push(name!);
  }
  return record;
}
