declare module 'cubic2quad' {
  /** x and y of the start, both control points and the end, then by how much the answer may stray: the same in quadratic curves. */
  export default function cubic2quad(...curve: number[]): number[];
}
