// ActionScript's number types, for declarations: reflection reports member types as they are written.
type int = number;
type uint = number;

declare module '*?bytes' {
  /** The file's content; decoded at the first call. */
  const bytes: () => Uint8Array<ArrayBuffer>;
  export default bytes;
}

declare module '*?deflated' {
  /** The same, from a file that the release holds deflated. */
  const bytes: () => Promise<Uint8Array<ArrayBuffer>>;
  export default bytes;
}

declare module '*?later' {
  /** The same, from a file that the built page fetches when the title stands: until then it is promised. */
  const bytes: () => Uint8Array<ArrayBuffer> | Promise<Uint8Array<ArrayBuffer>>;
  export default bytes;
}
