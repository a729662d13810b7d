/**
 * What the movie was started with: the query of the page's address, overridden by what the page passes, be it a record or a
 * text in the form of a query. A name that occurs several times in a text has a list of values.
 */
export function readParameters(query: string, flashVars: unknown): Record<string, unknown> {
  // The names come from outside and must not meet inherited ones.
  const parameters: Record<string, unknown> = Object.create(null);
  const readText = (text: string): void => {
    const values = new URLSearchParams(text);
    for (const name of values.keys()) {
      const all = values.getAll(name);
      parameters[name] = all.length > 1 ? all : all[0];
    }
  };
  readText(query);
  if (typeof flashVars === 'string') readText(flashVars);
  else Object.assign(parameters, flashVars);
  return parameters;
}
