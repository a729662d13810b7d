/**
 * What the build writes down about a registered class: its members with their types as written, registered classes by
 * their qualified names. `as3` keeps the text; reflection parses it when somebody asks.
 */
export interface ClassRecord {
  base?: string;
  implements?: string[];
  /** Member name → type. */
  fields?: Record<string, string>;
  /** Member name → result type, then the types of the parameters; an optional one ends with "?". */
  methods?: Record<string, string[]>;
  accessors?: Record<string, string>;
}
