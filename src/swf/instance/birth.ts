import type { Class } from '../../kernel/class';
import { takeBirth } from '../../movies/construction';
import { movies } from '../../movies/movies';

/** What shows a character of a movie. */
interface SymbolInstance {
  /** Names the definition. It is there before anything else happens to the object. */
  presetTag(definition: unknown): void;
  /** Builds the content, once: from a definition among the values, or else from the one named before. */
  constructFromTag(...values: unknown[]): void;
}

/**
 * The end of every instance class's constructor: the object takes its place in the tree and gets its content, so that the
 * constructors of classes that are linked to symbols find all of it. `cls` is the class that was called with `new`.
 */
export function becomeSymbol(object: SymbolInstance, cls: Class, values: readonly unknown[]): void {
  const birth = takeBirth(object);
  const definition = birth ? birth.definition : movies.definitionOfClass(cls);
  if (definition) object.presetTag(definition);
  birth?.place?.(object);
  object.constructFromTag(...values);
}
