/*
 * Checks that an embedded movie gets one domain class of its own, which looks among the movie's
 * definitions before the shared ones.
 */
import { expect, test } from 'vitest';
import { as3 } from '../kernel/class';
import { embedLibrary } from '../movies/embedded';
import './ApplicationDomain';
import { domainClassOf } from './movieDomain';

test("a movie's domain finds the movie's own classes first", () => {
  const hash = `__${'d'.repeat(32)}`;
  // Has to come before embedLibrary, after which the hash is known.
  expect(domainClassOf(hash)).toBe(undefined);
  embedLibrary({ name: 'Duel', movie: { path: 'duel.swf', hash } });
  class Own {}
  class Shared {}
  as3(Own, `${hash}.units::Hero`);
  as3(Shared, 'units::Hero');
  const Domain = domainClassOf(hash)!;
  expect(domainClassOf(hash)).toBe(Domain);
  const { currentDomain } = Domain;
  expect(Domain.currentDomain).toBe(currentDomain);
  // Both spellings lead to Own, registered under the hash, although Shared has the plain name.
  expect(['units::Hero', 'units.Hero'].map(name => currentDomain.getDefinition(name))).toEqual([Own, Own]);
  expect(() => currentDomain.getDefinition('nobody')).toThrow('Variable nobody is not defined.');
  expect(new Domain(currentDomain).__clone().parentDomain).toBeInstanceOf(Domain);
});
