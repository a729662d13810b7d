/**
 * The rows of a table by their ids, each under the names of its columns. Several lists of rows with columns of their own make one
 * table: `{ ...table<Unit>()(['id', 'health'], [1, 400], [2, 200]), ...table<Unit>()(['id', 'speed'], [3, 1.5]) }`.
 */
export const table =
  <T extends { id: int }>() =>
  <const K extends readonly ['id', ...(keyof T)[]]>(
    columns: K,
    ...rows: readonly { readonly [I in keyof K]: T[K[I]] }[]
  ): Readonly<Record<int, Partial<T> | undefined>> =>
    Object.fromEntries(
      rows.map(row => [row[0], Object.fromEntries(columns.map((column, i) => [column, row[i]])) as Partial<T>]),
    );
