/**
 * What the build writes down about a registered class: its members with their types as written, registered classes by
 * their qualified names. `as3` keeps the text; reflection parses it when somebody asks.
 */
export interface ClassRecord extends MemberRecord {
  base?: string;
  implements?: string[];
  /** Types of the constructor's parameters; an optional one ends with "?". */
  new?: string[];
  static?: MemberRecord;
}

export interface MemberRecord {
  /** Member name → type; "readonly " stands before the type of a constant. */
  fields?: Record<string, string>;
  /** Member name → result type, then the types of the parameters; an optional one ends with "?". */
  methods?: Record<string, string[]>;
  /** Member name → type; "readonly " or "writeonly " stands before it where the other half is missing. */
  accessors?: Record<string, string>;
  /** Names of the members above that are not public. */
  hidden?: string[];
}
