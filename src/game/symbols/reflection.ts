/** The game's own view of `flash.utils`: its classes go by the names that they have inside its movie. */
import { qualifiedClassName, qualifiedSuperclassName } from '../../core/utils/reflection';
import { gameHash, register } from '../../kernel/class';
import { domainClassOf } from '../../system/movieDomain';

const ownPrefix = new RegExp(`^${gameHash}(\\.__internal\\.|\\.|::)`);
const withoutHash = (name: string | null): string | null => name && name.replace(ownPrefix, '');

/** The class, function or constant of a name: "Game.Interface::Cover", "cover_mc" or "com.quillfenlab.Logo". */
export const getDefinitionByName = (name: unknown): any =>
  domainClassOf(gameHash)!.currentDomain.getDefinition(name as string);

export const getQualifiedClassName = (value: unknown): string | null => withoutHash(qualifiedClassName(value));

export const getQualifiedSuperclassName = (value: unknown): string | null =>
  withoutHash(qualifiedSuperclassName(value));

for (const [name, run] of Object.entries({ getDefinitionByName, getQualifiedClassName, getQualifiedSuperclassName }))
  register(run, `${gameHash}.__internal.flash.utils::${name}`);
