import { expect, test } from 'vitest';
import { embedLibrary } from './builtin';
import { catalog } from './catalog';
import { as3, register } from './class';
import { domainClassOf, type Domain } from './movieDomain';

class ApplicationDomain {
  __catalogName = catalog.new();
  __strictMode = 0;
  constructor(public __parentDomain: Domain | null = null) {}
  __strict(): this {
    this.__strictMode = 1;
    return this;
  }
}
register(ApplicationDomain, 'flash.system::ApplicationDomain');

test("a movie's domain finds the movie's own classes first", () => {
  const hash = `__${'d'.repeat(32)}`;
  expect(domainClassOf(hash)).toBe(undefined);
  embedLibrary({ name: 'Duel', movie: { path: 'duel.swf', hash } });
  class Own {}
  class Shared {}
  as3(Own, `${hash}.units::Hero`);
  as3(Shared, 'units::Hero');
  const Domains = domainClassOf(hash)!;
  expect(domainClassOf(hash)).toBe(Domains);
  const { currentDomain } = Domains;
  expect(Domains.currentDomain).toBe(currentDomain);
  expect(currentDomain).toMatchObject({ __strictMode: 1 });
  expect(['units::Hero', 'units.Hero', 'nobody'].map(name => currentDomain.__getDefinition(name))).toEqual(
    [Own, Own, null], // prettier-ignore
  );
  const child = new Domains(new Domains());
  const clone = child.__clone();
  expect([clone.__catalogName, clone.__parentDomain!.__catalogName]).toEqual(
    [child.__catalogName, child.__parentDomain!.__catalogName], // prettier-ignore
  );
  expect(clone.__parentDomain).not.toBe(child.__parentDomain);
});
