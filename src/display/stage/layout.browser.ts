/*
 * Changes the size of the stage's parent, the pixel ratio and the way a phone is held, and checks
 * the size of the canvas, the scale and shift of the movie, and where a point of the page lies on
 * the canvas. The clock is a false one, because the layout waits for a changing page to keep
 * still; `resize` lets that time pass. Each test starts from a parent of 400 × 300 with the device
 * held sideways and upright. The last group replaces the browser's fullscreen functions and
 * follows who may ask for fullscreen and when.
 */
import { afterEach, beforeEach, describe, expect, test, vi, type MockInstance } from 'vitest';
import { Point } from '../../core/geom/Point';
import { Rectangle } from '../../core/geom/Rectangle';
import type { StageOrientationEvent } from '../../events/device/StageOrientationEvent';
import { pretendDevice } from '../../kernel/testing/pretendDevice';
import type { Stage } from '../Stage';
import { StageWebView } from '../../media/StageWebView';
import { mouse, openStage } from '../testing/page';
import { picture } from '../testing/tree';

// The movie is made for 400 × 300, and as a phone's it wants to be held sideways.
pretendDevice({ mobile: true });
const { stage, parent, canvas, frame } = openStage({ mobile: { orientation: 'landscape', maximize: true } });
/**
 * The turning is left out, because a turned stage is turned by the style of its body.
 */
const matrix = (): number[] => {
  const { a, d, tx, ty } = stage.__internal.transform._matrix;
  return [a, d, tx, ty];
};
/**
 * The replaced `screen.orientation` hands out this one object, so a test turns the device by
 * writing to `type`. No event comes with it.
 */
const held = { type: 'landscape-primary' };

beforeEach(() => {
  // Comes before the first `resize`, so that the waiting started there runs on the false clock.
  vi.useFakeTimers();
  vi.spyOn(screen, 'orientation', 'get').mockReturnValue(held as ScreenOrientation);
  stage.scaleMode = 'showAll';
  // The last angles count until others come, and a test before may have tilted the phone.
  tilt({ beta: 90, gamma: 0 });
  resize(400, 300);
});
afterEach(() => {
  held.type = 'landscape-primary';
  stage.removeEventListeners();
});

const tilt = (angles: object): unknown =>
  window.dispatchEvent(Object.assign(new window.Event('deviceorientation'), angles));

/** Gives the parent another size and lets the page settle. */
function resize(width: number, height: number): void {
  Object.assign(parent.style, { width: `${width}px`, height: `${height}px` });
  window.dispatchEvent(new window.Event('resize'));
  // The first frame notices the new size. After a pause of 300 ms the second one takes it over if
  // the layout was still waiting.
  frame();
  vi.advanceTimersByTime(300);
  frame();
}

test('the view follows the page at once, and one that goes on changing when it keeps still', () => {
  let resizes = 0;
  stage.addEventListener('resize', () => resizes++);
  // The first width is taken at once. Each of the others comes 200 ms after the one before, too
  // soon for the page to count as still.
  for (const width of [800, 780, 760, 740, 720, 700]) {
    parent.style.width = `${width}px`;
    window.dispatchEvent(new window.Event('resize'));
    vi.advanceTimersByTime(200);
    frame();
  }
  // The parent is 700 wide by now and the canvas is stretched over it, so page x 350 is canvas x
  // 350 × 800 / 700 = 400.
  expect(canvas.width).toBe(800);
  // Touches meet what is seen there: the picture is squeezed for now.
  expect(stage.__layout.pageToCanvas(350, 150, new Point())).toEqual(new Point(400, 150));
  vi.advanceTimersByTime(100);
  frame();
  // 300 ms after the last change the canvas follows. The height still allows only a scale of 1, so
  // the movie of 400 is centred with (700 - 400) / 2 = 150 on each side. No `resize` is sent,
  // since a scaled stage keeps its own size.
  expect([canvas.width, canvas.height, matrix(), resizes]).toEqual([700, 300, [1, 1, 150, 0], 0]);
});

test('a picture that stands is drawn again only for another size or quality', () => {
  stage.addChild(picture(20, 20, { x: 30, y: 30 }));
  const present = vi.spyOn(stage.__ctx, 'present');
  const draws = (): int => {
    present.mockClear();
    for (let i = 0; i < 5; i++) {
      vi.advanceTimersByTime(300);
      frame();
    }
    return present.mock.calls.length;
  };
  expect([draws(), draws()]).toEqual([2, 0]);
  // There is no resize event here: the frames find the new size themselves. It costs two draws,
  // one for the change and the one owed after it, and then the picture rests.
  parent.style.width = '500px';
  expect([draws(), draws()]).toEqual([2, 0]);
  stage.quality = 'low';
  expect([draws(), draws()]).toEqual([2, 0]);
  stage.removeChildren();
});

test('a canvas of another size has its picture at once, be a frame of the movie due or not', () => {
  // No frame of the movie is due. Resizing a canvas empties it, so waiting for the next one would
  // show an empty stage.
  vi.spyOn(stage.__frames.pacer, 'next').mockReturnValue(0);
  const present = vi.spyOn(stage.__ctx, 'present');
  parent.style.width = '500px';
  window.dispatchEvent(new window.Event('resize'));
  frame();
  expect([canvas.width, present.mock.calls.length]).toEqual([500, 1]);
});

test('a stage that is not scaled gets the room there is, in the pixels of the device', () => {
  let resizes = 0;
  stage.addEventListener('resize', () => resizes++);
  stage.scaleMode = 'noScale';
  stage.align = 'TL';
  vi.stubGlobal('devicePixelRatio', 2.625);
  resize(500, 350);
  // 500 × 2.625 = 1312.5 and 350 × 2.625 = 918.75 are rounded up to whole pixels. The scale stays
  // exactly 2.625, and the stage goes on measuring 500 × 350.
  expect([canvas.width, canvas.height, matrix()]).toEqual([1313, 919, [2.625, 2.625, 0, 0]]);
  // No pixel of the canvas lies across two of the screen.
  expect(canvas.getBoundingClientRect().width * 2.625).toBeCloseTo(1313, 0);
  expect([stage.scaleMode, stage.stageWidth, stage.stageHeight, resizes]).toEqual(['autoScale', 500, 350, 1]);
  stage.align = 'X';
  // A letter that stands for no side is dropped.
  expect(stage.align).toBe('');
  expect(() => (stage.scaleMode = 'fit')).toThrow('Parameter scaleMode must be one of the accepted values.');
});

test('what lies over the stage keeps its place when the page is zoomed', () => {
  const dots = vi.fn();
  stage.__panel = { setViewport: dots } as unknown as Stage['__panel'];
  vi.stubGlobal('devicePixelRatio', 2);
  resize(200, 150);
  stage.__panel = null;
  // The canvas has two pixels for one of the page, but the panel gets its place in page pixels,
  // 200 × 150.
  expect([canvas.width, canvas.height, dots.mock.lastCall]).toEqual([400, 300, [0, 0, 200, 150]]);
});

test('a phone whose screen is no whole number of page pixels wide gets a canvas pixel for each of its own', () => {
  vi.stubGlobal('devicePixelRatio', 2.625);
  // About 411.43 × 802.29 page pixels. Rounding these to whole ones first would give 411 × 2.625,
  // about 1079, and miss the width of the screen by a pixel.
  resize(1080 / 2.625, 2106 / 2.625);
  const { width, height } = canvas.getBoundingClientRect();
  expect([canvas.width, canvas.height]).toEqual([1080, 2106]);
  expect([width * 2.625, height * 2.625]).toEqual([expect.closeTo(1080, 1), expect.closeTo(2106, 1)]);
});

test('a parent that is not displayed changes nothing', () => {
  parent.style.display = 'none';
  resize(0, 0);
  // The measured size is zero, and the layout keeps the last one instead of scaling the movie to
  // nothing.
  expect([canvas.width, canvas.height, matrix()]).toEqual([400, 300, [1, 1, 0, 0]]);
  parent.style.display = '';
});

test.each([
  ['upright', { beta: 90, gamma: 0 }, 90, [0, 300], [230, 10]],
  ['tilted to the right', { beta: 60, gamma: 80 }, 270, [400, 0], [20, 290]],
])('a phone held the wrong way, %s, gets the stage turned', (_, angles, degrees, [x, y], viewAt) => {
  // The web page's place is given on the stage. Turned by 90 degrees in a parent 300 wide, its
  // left edge is at 300 - (20 + 50) = 230 and its top at 10. Turned by 270 in one 400 high, it is
  // at 20 and 400 - (10 + 100) = 290. Width and height change places.
  const view = Object.assign(new StageWebView(), { stage, viewPort: new Rectangle(10, 20, 100, 50) });
  const changes: string[] = [];
  for (const type of ['orientationChange', 'orientationMismatch'])
    stage.addEventListener(type, ({ type: name, beforeOrientation, afterOrientation }: StageOrientationEvent) => {
      changes.push(`${name} ${beforeOrientation} ${afterOrientation}`);
    });
  // The angles must be known before the phone is turned, because they decide to which side the
  // stage is turned.
  tilt(angles);
  window.dispatchEvent(new window.Event('resize'));
  held.type = 'portrait-primary';
  resize(300, 400);
  expect(changes).toEqual(['orientationChange landscape portrait', 'orientationMismatch landscape portrait']);
  expect([canvas.width, canvas.height, stage.__isNeedFixedOrientationCalc()]).toEqual([400, 300, true]);
  // What the player sees is upright when the phone is turned: the whole parent is covered, and its corner is one of the canvas.
  const place = (element: Element): number[] => {
    const { left, top, width, height } = element.getBoundingClientRect();
    return [left, top, width, height].map(Math.round);
  };
  expect(place(canvas)).toEqual([0, 0, 300, 400]);
  // A web page over the stage is turned with it.
  expect(place(parent.querySelector('iframe')!)).toEqual([...viewAt, 50, 100]);
  view.dispose();
  expect(stage.__getBodyInternal().style.transform).toContain(`rotate(${degrees}deg)`);
  // The corner of the page is the lower left corner of the canvas when turned by 90 degrees, and
  // the upper right one when turned by 270.
  expect(stage.__layout.pageToCanvas(0, 0, new Point())).toEqual(new Point(x, y));
});

/** What the player sees: how the picture lies, where the canvas is, and which of its pixels is in the area's corner. */
const view = (): unknown[] => {
  const { left, top, width, height } = canvas.getBoundingClientRect();
  const turn = /rotate.*/.exec(stage.__getBodyInternal().style.transform)?.[0] ?? 'upright';
  const { x, y } = stage.__layout.pageToCanvas(0, 0, new Point());
  return [turn, [left, top, width, height].map(Math.round), [canvas.width, canvas.height], [x, y]];
};

test('in an upright phone, a frame that is wide has the stage upright, and one that is high has it turned', () => {
  held.type = 'portrait-primary';
  resize(390, 260);
  expect(view()).toEqual(['upright', [0, 0, 390, 260], [390, 260], [0, 0]]);
  resize(260, 390);
  // The canvas keeps its wide form of 390 × 260 and is laid on its side to fill the high frame.
  expect(view()).toEqual(['rotate(90deg)', [0, 0, 260, 390], [390, 260], [0, 260]]);
  // Only the device is turned.
  held.type = 'landscape-primary';
  // The parent keeps its size and no event is sent. With the device held as the movie wants it,
  // even a high frame has the stage upright.
  vi.advanceTimersByTime(300);
  frame();
  frame();
  expect(view()).toEqual(['upright', [0, 0, 260, 390], [260, 390], [0, 0]]);
});

test('in a nearly square window the stage stays upright, and an address bar turns nothing to and fro', () => {
  held.type = 'portrait-primary';
  const isTurned = [330, 370, 380, 360, 380, 340].map(height => (resize(300, height), stage.__layout.isTurned));
  // The limit for turning is higher than that for turning back. At a width of 300 the stage is
  // still upright at 370 and turned at 380, then stays turned at 360 and is upright again at 340.
  expect(isTurned).toEqual([false, false, true, true, true, false]);
});

test.each(['screen', 'page'])('a phone whose %s turns first', first => {
  const turns = {
    screen: () => void (held.type = held.type === 'portrait-primary' ? 'landscape-primary' : 'portrait-primary'),
    page() {
      // Both are read before either is written, so that they can change places.
      const { width, height } = parent.style;
      Object.assign(parent.style, { width: height, height: width });
      window.dispatchEvent(new window.Event('resize'));
    },
  };
  const turn = (): void => {
    for (const part of first === 'screen' ? ['screen', 'page'] : ['page', 'screen']) {
      turns[part as 'screen' | 'page']();
      // For 100 ms only one of the two has turned, and frames go on in that mixed state. Whichever
      // comes first, the outcome must be the same.
      for (let ms = 0; ms < 100; ms += 20) {
        frame();
        vi.advanceTimersByTime(20);
      }
    }
    vi.advanceTimersByTime(300);
    frame();
  };
  turn();
  expect(view()).toEqual(['rotate(90deg)', [0, 0, 300, 400], [400, 300], [0, 300]]);
  turn();
  expect(view()).toEqual(['upright', [0, 0, 400, 300], [400, 300], [0, 0]]);
});

describe('fullscreen', () => {
  let shown: Element | null = null;
  let request: MockInstance;
  const press = (): boolean => canvas.dispatchEvent(new window.MouseEvent('mouseup', { bubbles: true }));
  // The browser ends fullscreen by itself: the element is gone and the parent has its old size.
  // The frames inside `resize` let the stage notice it.
  const leave = (): void => {
    shown = null;
    resize(400, 300);
  };
  beforeEach(() => {
    vi.spyOn(document, 'fullscreenElement', 'get').mockImplementation(() => shown);
    // The element is set as soon as the function is called, before its promise is settled.
    request = vi.spyOn(stage.body, 'requestFullscreen').mockImplementation(async () => void (shown = stage.body));
  });

  test('is asked for when the click has been delivered, which may open a window or begin an ad', () => {
    const click = (): void => {
      for (const type of ['mousedown', 'mouseup']) mouse(canvas, type, 10, 10);
    };
    const asked: number[] = [];
    stage.addEventListener('click', () => asked.push(request.mock.calls.length));
    click();
    // The listener ran before any request was made, and the request followed when the click was
    // over.
    expect([asked, request.mock.calls.length]).toEqual([[0], 1]);
    leave();
    // This listener pauses the game during the click, as an ad would. The press then asks for
    // nothing, and the count stays at the one from before.
    stage.addEventListener('click', () => stage.__standstill.set('pause', true));
    click();
    stage.__standstill.set('pause', false);
    expect(request).toHaveBeenCalledOnce();
  });

  test('is not asked for with a press that is used up, as by a window that it has opened', () => {
    // The player has done something in the page at some time, but no press is in force now, and a
    // browser would refuse the request.
    const permission = { hasBeenActive: true, isActive: false } as UserActivation;
    vi.spyOn(navigator, 'userActivation', 'get').mockReturnValue(permission);
    press();
    expect(request).not.toHaveBeenCalled();
  });

  test('presses lead to it, again after the browser has left it, until somebody chooses', async () => {
    const changes: boolean[] = [];
    stage.addEventListener('fullScreen', event => changes.push(event.fullScreen));
    for (const times of [1, 2]) {
      press();
      // The second press finds the stage in fullscreen already and doesn't ask again, so there is
      // one request for each round.
      press();
      expect(request).toHaveBeenCalledTimes(times);
      expect([stage.displayState, stage.body.parentElement]).toEqual(['fullScreen', document.body]);
      resize(400, 300);
      leave();
      expect([stage.displayState, stage.body.parentElement]).toEqual(['normal', parent]);
    }
    expect(changes).toEqual([true, false, true, false]);

    request.mockRejectedValue(new Error('not allowed'));
    stage.displayState = 'fullScreenInteractive';
    // The stage moves to the document's body before the browser answers. When the promise is
    // rejected it has to go back to its parent, which happens later.
    await vi.waitFor(() => expect(stage.body.parentElement).toBe(parent));
    press();
    // Setting `displayState` counts as a choice, even though it failed. The press after it no
    // longer asks, and the third request remains the last.
    expect([stage.displayState, request.mock.calls.length]).toEqual(['normal', 3]);
  });

  test('leaves Esc to the game', () => {
    const { keyboard } = navigator as any;
    const lock = vi.spyOn(keyboard, 'lock').mockResolvedValue(undefined);
    const unlock = vi.spyOn(keyboard, 'unlock');
    stage.displayState = 'fullScreen';
    resize(400, 300);
    // The key is locked on entering, and released only when fullscreen has ended.
    expect([lock.mock.calls, unlock.mock.calls]).toEqual([[[['Escape']]], []]);
    leave();
    expect(unlock).toHaveBeenCalledOnce();
  });

  /** Chooses it by hand, and lets an ad end it, which stays. */
  const interrupt = (): void => {
    stage.displayState = 'fullScreen';
    resize(400, 300);
    stage.__standstill.set('pause', true);
    shown = null;
    window.dispatchEvent(new window.Event('resize'));
    // The game is paused and runs no frames of the movie, so the loop's method is called directly
    // to let the stage notice the end of fullscreen.
    (stage.__frames as any).keepPicture();
  };

  test('chosen by hand, it comes back with the next press if an ad has ended it, and only then', () => {
    interrupt();
    // Comes while the ad is still there and must not ask: the only request counted below is the
    // one made in `interrupt`.
    press();
    stage.__standstill.set('pause', false);
    expect(request).toHaveBeenCalledOnce();
    press();
    expect([stage.displayState, request.mock.calls.length]).toEqual(['fullScreen', 2]);
    resize(400, 300);
    // Now fullscreen ends with no pause going on, so it counts as left for good, and the press
    // brings nothing back.
    leave();
    press();
    expect([stage.displayState, request.mock.calls.length]).toEqual(['normal', 2]);
  });

  test('does not come back after an ad if the player has chosen otherwise since', () => {
    interrupt();
    stage.__standstill.set('pause', false);
    // The stage is out of fullscreen already, so this changes nothing to be seen, but as a choice
    // it cancels the return that the next press would have brought.
    stage.displayState = 'normal';
    press();
    expect(request).toHaveBeenCalledOnce();
  });
});
