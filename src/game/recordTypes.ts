/**
 * The game's classes declare many members loosely, and reflection and saves go by what is declared. These say so while the code
 * keeps the real type: `mGF: Obj<GameFramework>` is recorded as Object, `owner: Any<Character>` as "*".
 */
export type Obj<T> = T;
export type Any<T> = T;
/** One of some texts, recorded as String. */
export type Text<T extends string> = T;
