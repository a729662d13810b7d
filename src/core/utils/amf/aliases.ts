import { register, type Class } from '../../../kernel/class';
import { as } from '../../../kernel/types';

/** The names under which stored objects tell their classes. The two ways are not reconciled: the last word counts in each. */
const aliasOf = new Map<Class, string | null>();
const classOf = new Map<string, Class>();

/** Stored objects of the class carry the alias, and come back as instances of it. */
export function registerClassAlias(alias: string | null, cls: Class): void {
  const name = as(alias, String);
  aliasOf.set(cls, name);
  classOf.set(String(name), cls);
}

export const getAliasByClass = (cls: Class): string | null | undefined => aliasOf.get(cls);

export const getClassByAlias = (alias: string | null): Class | undefined => classOf.get(String(as(alias, String)));

for (const [name, run] of Object.entries({ registerClassAlias, getAliasByClass, getClassByAlias }))
  register(run, `flash.net::${name}`);
