import type { Page } from 'playwright';

/** Puts fingers on these places, or moves them there. Those without a place are lifted. */
export type Fingers = (...places: ([x: number, y: number] | null)[]) => Promise<void>;

export async function fingersOn(page: Page): Promise<Fingers> {
  const session = await page.context().newCDPSession(page);
  let down: { x: number; y: number; id: number }[] = [];
  return async (...places) => {
    const lifted = down.filter(({ id }) => !places[id]);
    const points = places.flatMap((place, id) => (place ? { x: place[0], y: place[1], id } : []));
    const type = lifted.length ? 'touchEnd' : points.length > down.length ? 'touchStart' : 'touchMove';
    down = points;
    // The end names the fingers that go, everything else those that are there.
    await session.send('Input.dispatchTouchEvent', { type, touchPoints: lifted.length ? lifted : points });
  };
}
