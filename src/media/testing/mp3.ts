/** Frames of silence, 26 ms each. */
export function silentMP3(frames: uint): Uint8Array<ArrayBuffer> {
  const length = 417;
  const file = new Uint8Array(frames * length);
  // Sets only the four header bytes of each frame; the rest stays zero.
  for (let at = 0; at < file.length; at += length) file.set([0xff, 0xfb, 0x90, 0x64], at);
  return file;
}
