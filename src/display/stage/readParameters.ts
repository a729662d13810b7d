import { URLVariables } from '../../net/URLVariables';

/**
 * What the movie was started with: the query of the page's address, overridden by what the page passes, be it a record or a
 * text in the form of a query. A name that occurs several times in a text has a list of values.
 */
export function readParameters(query: string, flashVars: unknown): Record<string, unknown> {
  // The names come from outside and must not meet inherited ones.
  const parameters: Record<string, unknown> = Object.create(null);
  return Object.assign(
    parameters,
    new URLVariables(query),
    typeof flashVars === 'string' ? new URLVariables(flashVars) : flashVars,
  );
}
