/** Any character, also one that the pattern's own notation uses. */
const escape = (character: string): string => `\\u{${character.codePointAt(0)!.toString(16)}}`;

/**
 * The characters that a text field's `restrict` forbids, or null where it allows all. The notation lists what is allowed, "a-z"
 * for a range; "^" before a character or range forbids it, and a backslash takes the next character as it is.
 */
export function forbiddenCharacters(restrict: string | null | undefined): RegExp | null {
  let allowed = '';
  let forbidden = '';
  for (const [, isForbidden, from, to = from] of (restrict ?? '').matchAll(/(\^(?=[^]))?\\?([^])(?:-\\?([^]))?/gu)) {
    // A range that ends before it begins holds nothing.
    if (from!.codePointAt(0)! > to!.codePointAt(0)!) continue;
    const range = `${escape(from!)}-${escape(to!)}`;
    if (isForbidden) forbidden += range;
    else allowed += range;
  }
  const classes = [allowed && `[^${allowed}]`, forbidden && `[${forbidden}]`].filter(Boolean);
  return classes.length ? new RegExp(classes.join('|'), 'gu') : null;
}
