import { register, type Class } from '../kernel/class';

/** The names under which stored objects tell their classes. The two ways are not reconciled: the last word counts in each. */
const aliasOf = new Map<Class, string | null>();
const classOf = new Map<string, Class>();

/** Stored objects of the class carry the alias, and come back as instances of it. */
export function registerClassAlias(alias: string | null, cls: Class): void {
  aliasOf.set(cls, alias);
  classOf.set(String(alias), cls);
}

export const getAliasByClass = (cls: Class): string | null | undefined => aliasOf.get(cls);

export const getClassByAlias = (alias: string | null): Class | undefined => classOf.get(String(alias));

for (const [name, run] of Object.entries({ registerClassAlias, getAliasByClass, getClassByAlias }))
  register(run, `flash.net::${name}`);
