import { afterEach, expect, test, vi } from 'vitest';
import { Rectangle } from '../core/geom/Rectangle';
import { openStage } from '../display/testing/page';
import { StageWebView } from './StageWebView';

const { stage } = openStage();
const frames = (): HTMLIFrameElement[] => [...stage.__getBodyInternal().querySelectorAll('iframe')];
const views: StageWebView[] = [];
afterEach(() => views.splice(0).forEach(view => view.dispose()));

function open(x = 10, y = 20): StageWebView {
  const view = new StageWebView();
  views.push(view);
  view.stage = stage;
  view.viewPort = new Rectangle(x, y, 100, 50);
  return view;
}
const loaded = (view: StageWebView): Promise<void> =>
  new Promise(done => view.addEventListener('complete', () => done()));

test('a text is shown as a page', async () => {
  const view = open();
  const complete = loaded(view);
  view.loadString('<title>Tür</title><p>Hello');
  await complete;
  expect([view.title, frames()[0]!.contentDocument!.body.textContent]).toEqual(['Tür', 'Hello']);
  expect(view.location).toMatch(/^blob:/);
});

test('an address that would run in the page is not loaded', () => {
  vi.spyOn(console, 'warn').mockReturnValue();
  const view = open();
  view.loadURL(' java\tscript:parent.ran = 1');
  expect(frames()[0]!.src).toBe('');
});

test('views lie where they belong, and follow the stage', () => {
  const [first, second] = [open(), open(30)];
  const [a, b] = frames();
  expect(+b!.style.zIndex - +a!.style.zIndex).toBe(1);
  const place = (): number[] => {
    const { x, y, width, height } = a!.getBoundingClientRect();
    const origin = stage.__getBodyInternal().getBoundingClientRect();
    return [x - origin.x, y - origin.y, width, height];
  };
  const { _matrix: matrix } = stage.__internal.transform;
  expect(place()).toEqual([10 + matrix.tx, 20 + matrix.ty, 100, 50].map(Math.round));
  first.viewPort = new Rectangle(5, 6, 70, 80);
  expect(place().slice(2)).toEqual([70, 80]);
  stage.__layout.viewWidth += 200;
  stage.__layout.fit();
  expect(place()[0]).toBeCloseTo(5 + matrix.tx, 3);
  expect(matrix.tx).toBeGreaterThan(0);
  stage.__layout.viewWidth -= 200;
  stage.__layout.fit();
  second.dispose();
  expect([frames(), stage.__stageWebViews.length]).toEqual([[a], 1]);
});

test('a view can be taken away and shown again, until it is disposed of', () => {
  const view = open();
  const [frame] = frames();
  view.viewPort = null;
  expect([frames(), view.viewPort, view.location, view.title]).toEqual([[], null, 'about:blank', '']);
  view.viewPort = new Rectangle(0, 0, 10, 10);
  expect(frames()).toEqual([frame]);
  view.dispose();
  view.dispose();
  view.reload();
  view.stage = null;
  expect(frames()).toEqual([]);
  expect(() => view.loadURL('about:blank')).toThrow();
});
