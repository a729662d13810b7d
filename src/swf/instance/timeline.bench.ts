import { expect, test, vi } from 'vitest';
import { allocated, measure } from '../../testing/bench';
import { Movie } from '../author/Movie';
import { play } from '../testing/play';

const CLIPS = 500;
const FRAMES = 10_000;

/** Figures of four parts that move in every frame; one part comes and goes. */
function crowd(): Movie {
  const movie = new Movie({ width: 700, height: 470, frameRate: 21 });
  const part = movie.shape(pen => pen.fill(0x336699).rect(0, 0, 4, 12));
  const flag = movie.clip(clip => clip.place(part));
  const figure = movie.clip(clip => {
    const limbs = [0, 1, 2].map(x => clip.place(part, { name: `limb${x}`, x: 4 * x }));
    for (let frame = 0; frame < 24; frame++) {
      const isShown = frame % 12 < 6;
      const placed = frame % 12 === 0 ? clip.place(flag, { name: 'flag', depth: 9 }) : null;
      if (placed) flags.push(placed);
      if (frame % 12 === 6) flags.pop()!.remove();
      limbs.forEach((limb, i) => limb.change({ rotation: 20 * Math.sin(((frame + 8 * i) * Math.PI) / 12) }));
      if (isShown) clip.label(`flag ${frame}`);
      clip.frame();
    }
  });
  for (let i = 0; i < CLIPS; i++) movie.stage.place(figure, { x: (i % 50) * 14, y: Math.floor(i / 50) * 40 });
  return movie;
}
const flags: { remove(): void }[] = [];

test(`${CLIPS} clips over ${FRAMES.toLocaleString('en')} frames`, () => {
  vi.spyOn(console, 'debug').mockImplementation(() => {});
  const figures = (frames: uint): [ms: number, bytes: number] => {
    const { pass } = play(crowd());
    pass(frames);
    const frame = (): void => pass();
    return [measure(frame) / 1e6, allocated(frame, 4)];
  };
  // One right after the other: machines are faster now and slower then.
  const [late, bytesLate] = figures(FRAMES);
  const [early, bytes] = figures(200);
  console.log(
    [
      `${CLIPS} clips with ${CLIPS * 4} parts`,
      `  at the start         ${early.toFixed(3)} ms and ${bytes.toFixed()} bytes a frame`,
      `  after ${FRAMES} frames  ${late.toFixed(3)} ms and ${bytesLate.toFixed()} bytes a frame`,
    ].join('\n'),
  );
  expect(late).toBeLessThan(early * 1.5);
});
