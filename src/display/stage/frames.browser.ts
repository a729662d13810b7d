/*
 * Runs a stage in a browser page one frame at a time and checks the order of a frame's phases,
 * when the canvas is presented anew, and what makes the game stand still or go on. The tests share
 * one stage and one log: listeners and replaced methods push words to it, and `taken` hands them
 * over and empties it, so a comparison sees only what has come since the last one. Clips made by
 * `play` are registered with the class `Stage` and not put into the tree, so they need a clean-up
 * of their own after each test.
 */
import { afterEach, beforeEach, describe, expect, onTestFinished, test, type MockInstance, vi } from 'vitest';
import type { UncaughtErrorEvent } from '../../events/loading/UncaughtErrorEvent';
import { scheduler } from '../../kernel/scheduler';
import { pretendDevice } from '../../kernel/testing/pretendDevice';
import { debugFlags } from '../../render2d/debugFlags';
import { Bitmap } from '../Bitmap';
import { DisplayObject } from '../DisplayObject';
import { DisplayObjectInternal } from '../internal/DisplayObjectInternal';
import { Sprite } from '../Sprite';
import { Stage } from '../Stage';
import { openStage } from '../testing/page';
import { picture } from '../testing/tree';
import type { TimelineObject } from './timelines';

const { stage, frame } = openStage();
const log: string[] = [];
const taken = (): string[] => log.splice(0);
const playing: TimelineObject[] = [];
let child: Bitmap;

beforeEach(() => {
  child = picture(20, 20, { x: 30, y: 30 });
  stage.addChild(child);
  // The new picture is a change, which is drawn in the first frame and once more in the second.
  // The third finds nothing to do, so a draw that a test counts later has its cause in that test.
  for (let i = 0; i < 3; i++) frame();
});
afterEach(() => {
  stage.removeEventListeners();
  child.removeEventListeners();
  stage.removeChildren();
  // `splice` empties the list and the loop walks over what was taken out. A clip that its test has
  // removed already is removed a second time here.
  for (const clip of playing.splice(0)) Stage.__removeTimelineObject(clip);
  log.length = 0;
});

/** A clip that plays until the end of the test and writes down when its frames begin and end. */
function play(name: string): TimelineObject {
  const made = new Sprite() as unknown as TimelineObject;
  Stage.__addTimelineObject(made);
  playing.push(made);
  // The flag is written down too, because a frame has two exit steps, the first with 0 and the
  // last with 1.
  made.__enterInternal = flag => log.push(`enter ${flag} ${name}`);
  made.__exitInternal = flag => log.push(`exit ${flag} ${name}`);
  return made;
}

describe('a frame of the movie', () => {
  test('has its phases in order, and RENDER when asked for', () => {
    play('clip');
    const network = { __frameNetwork: () => log.push('network') };
    Stage.__addNetworkObject(network);
    // The types are listened for in the reverse of the order expected below, so that the order
    // can't come from the adding.
    for (const type of ['render', 'exitFrame', 'frameConstructed', 'enterFrame'])
      child.addEventListener(type, () => log.push(type));
    vi.spyOn(scheduler, 'resolve').mockImplementation(() => void log.push('timers'));
    // Asks for one RENDER only: the second frame below has the same phases without it.
    stage.invalidate();
    const before = Stage.sFrameNumber;
    frame();
    const rest = ['enter 1 clip', 'enterFrame', 'frameConstructed', 'exit 1 clip', 'exitFrame'];
    expect(taken()).toEqual(['timers', 'exit 0 clip', ...rest, 'render', 'network']);
    expect(Stage.sFrameNumber).toBe(before + 1);
    frame();
    expect(taken()).toEqual(['timers', 'exit 0 clip', ...rest, 'network']);
    // The clean-up after each test knows nothing of network objects.
    Stage.__removeNetworkObject(network);
  });

  test('reaches who was there when it began, also when a listener runs another step inside', () => {
    const [a, b] = ['a', 'b', 'c'].map(play);
    // While the enter step is at its first clip, the list loses `b` and gains `late`, and an exit
    // step runs inside. That inner step begins later, so it reaches `a`, `c` and `late`. The outer
    // one then goes on with the clips it began with, `b` and `c`, and never comes to `late`.
    a!.__enterInternal = () => {
      log.push('a');
      Stage.__removeTimelineObject(b!);
      play('late');
      stage.__exitInternal(0);
    };
    stage.__enterInternal(0);
    expect(taken()).toEqual(['a', 'exit 0 a', 'exit 0 c', 'exit 0 late', 'enter 0 b', 'enter 0 c']);
  });

  test('goes on when a listener throws, and the page hears of what nobody took care of', () => {
    vi.mocked(console.error).mockImplementation(() => {});
    // The page's error events are only recorded here and reach no listener of the window.
    const page = vi.spyOn(window, 'dispatchEvent').mockReturnValue(true);
    const reported: unknown[] = [];
    const { uncaughtErrorEvents } = stage.loaderInfo!;
    const onError = (event: UncaughtErrorEvent): void => {
      reported.push(event.error.message);
      // The first fault is left to the page and the second is taken care of, which makes the
      // difference between the two frames in what the window hears.
      if (reported.length === 2) event.preventDefault();
      throw new Error('the report fails too');
    };
    uncaughtErrorEvents.addEventListener('uncaughtError', onError);
    child.addEventListener('enterFrame', () => {
      throw new Error('a fault of the game');
    });
    child.addEventListener('exitFrame', () => log.push('exitFrame'));
    frame();
    frame();
    expect(taken()).toEqual(['exitFrame', 'exitFrame']);
    expect(reported).toEqual(['a fault of the game', 'a fault of the game']);
    // Two frames with two errors each: the fault itself and the one thrown by the listener that
    // was told of it.
    expect(console.error).toHaveBeenCalledTimes(4);
    vi.mocked(console.error).mockClear();
    const ofReport = 'Error: the report fails too';
    const heard = page.mock.calls.map(([event]) => (event as ErrorEvent).message);
    // The first frame gives two messages, that of the failing report before that of the fault,
    // since the report fails while the fault is still being handled. In the second frame the fault
    // is prevented, and only the failing report is left.
    expect(heard).toEqual([ofReport, 'Error: a fault of the game', ofReport]);
    uncaughtErrorEvents.removeEventListener('uncaughtError', onError);
  });
});

describe('drawing', () => {
  let present: MockInstance;
  const draws = (): number => present.mock.calls.length;
  // Runs after the outer preparation, so the three frames there aren't counted. Without `void` the
  // spy would be returned, and Vitest would call it as a clean-up function after the test.
  beforeEach(() => void (present = vi.spyOn(stage.__ctx, 'present')));

  test('follows a change, once more the frame after, and then rests', () => {
    child.x++;
    const counts = Array.from({ length: 4 }, () => (frame(), draws()));
    // The counts are running totals: the move is drawn in the first frame, the draw owed after it
    // in the second, and the last two add nothing.
    expect(counts).toEqual([1, 2, 2, 2]);
    stage.color = 0x123456;
    frame();
    expect(draws()).toBe(3);
  });

  test.each([
    ['removed', () => stage.removeChild(child)],
    ['moved out of sight', () => (child.x = 1e5)],
    ['hidden', () => (child.visible = false)],
  ])('covers what has been %s', (_, change) => {
    // Afterwards the child has nothing to show, but the canvas still holds its old image until the
    // tree is drawn without it.
    change();
    frame();
    expect(draws()).toBe(1);
  });

  test('comes once for two frames of the movie that are due together', () => {
    // Two frames of the movie run in one call, each moving the child, and a single present shows
    // the outcome of both.
    vi.spyOn(stage.__frames.pacer, 'next').mockReturnValue(2);
    stage.addEventListener('enterFrame', () => (log.push('frame'), child.x++));
    frame();
    expect([taken(), draws()]).toEqual([['frame', 'frame'], 1]);
  });

  test('goes on without the movie while its picture is being examined', () => {
    debugFlags.renderDebug = true;
    const before = Stage.sFrameNumber;
    frame();
    // Set back before the check, so that a failing check doesn't leave the flag on for the tests
    // that follow.
    debugFlags.renderDebug = false;
    expect([draws(), Stage.sFrameNumber]).toEqual([1, before]);
  });

  test('leaves no trace when it fails', () => {
    const scope = DisplayObjectInternal.sPublicScope;
    const batchStop = vi.spyOn(stage.__ctx, 'batchStop');
    const draw = vi.spyOn(child.__internal, '__draw').mockImplementation(() => {
      throw new Error('no picture');
    });
    // Without a change nothing would be drawn after the three quiet frames, and the replaced
    // method wouldn't be called.
    child.alpha = 0.5;
    expect(frame).toThrow('no picture');
    expect(DisplayObjectInternal.sPublicScope).toBe(scope);
    expect(batchStop).toHaveBeenCalled();
    draw.mockRestore();
    // With the method back, the next frame has to get through without throwing.
    frame();
  });
});

describe('a hidden page', () => {
  test('stands still, and the game on a phone hears of it', () => {
    onTestFinished(pretendDevice({ mobile: true }));
    const pause = vi.spyOn(scheduler, 'pause');
    for (const type of ['deactivate', 'activate']) stage.addEventListener(type, () => log.push(type));
    const run = vi.spyOn(stage.__frames, 'run');
    (stage.__frames as any).isStopped = false;
    // Each state is set twice. The two hidden steps run no frame, pause the scheduler once and
    // send one `deactivate`; the two others run a frame each and send one `activate`.
    for (const isHidden of [true, true, false, false]) {
      stage.__standstill.set('hidden', isHidden);
      (stage.__frames as any).step();
    }
    (stage.__frames as any).isStopped = true;
    expect(taken()).toEqual(['deactivate', 'activate']);
    expect([pause.mock.calls.length, run.mock.calls.length]).toEqual([1, 2]);
  });
});

test('a page that tells that it is hidden stands still at once', () => {
  const hidden = vi.spyOn(document, 'hidden', 'get');
  const states = [true, false].map(isHidden => {
    hidden.mockReturnValue(isHidden);
    document.dispatchEvent(new window.Event('visibilitychange'));
    // Read directly after the event, with no frame in between.
    return stage.__standstill.isOn;
  });
  expect(states).toEqual([true, false]);
});

test('a frame that its portal scrolls away or hides stands still until it is back, or until somebody presses something', async () => {
  const isStill = (isOn: boolean): Promise<void> => expect.poll(() => stage.__standstill.isOn).toBe(isOn);
  const { style } = window.frameElement as HTMLElement;
  const { cssText } = style;
  // Registered before the style is touched, so that the frame is shown again even if one of the
  // polls below fails.
  onTestFinished(() => void (style.cssText = cssText));
  for (const away of ['display: none', 'position: fixed; left: -9999px']) {
    style.cssText += away;
    await isStill(true);
    style.cssText = cssText;
    await isStill(false);
  }
  // This time the frame stays hidden, and the key alone has to end the standstill, else it
  // wouldn't be delivered.
  style.display = 'none';
  await isStill(true);
  stage.addEventListener('keyDown', () => log.push('keyDown'));
  document.dispatchEvent(new window.KeyboardEvent('keydown', { keyCode: 65 } as object));
  expect(taken()).toEqual(['keyDown']);
});

test('a frame whose pictures fail to come stands still until there is one', async () => {
  const isStill = (isOn: boolean): Promise<void> =>
    expect.poll(() => stage.__standstill.isOn, { timeout: 20_000 }).toBe(isOn);
  const asked: FrameRequestCallback[] = [];
  // Requests are collected and never answered, as in a frame that the browser doesn't paint. The
  // new length that `push` returns serves as the request's number.
  const request = vi.spyOn(window, 'requestAnimationFrame').mockImplementation(onPicture => asked.push(onPicture));
  await isStill(true);
  request.mockRestore();
  // Those who asked meanwhile still wait for their call. Handing the requests to the real function
  // lets them go on.
  for (const onPicture of asked) requestAnimationFrame(onPicture);
  await isStill(false);
});

describe('a game with something of its host in front', () => {
  const { __standstill: standstill, __frames: frames, __canvas: canvas } = stage;
  // The loop is opened for a single step and closed again, so that it doesn't run on by itself
  // between the checks.
  const step = (): void => {
    Object.assign(frames, { isStopped: false });
    (frames as any).step();
    Object.assign(frames, { isStopped: true });
  };
  const pressKey = (): boolean =>
    document.dispatchEvent(new window.KeyboardEvent('keydown', { keyCode: 65 } as object));

  test('stands still until nothing is there any more, and lets go of its keys', () => {
    for (const type of ['deactivate', 'keyDown', 'enterFrame']) stage.addEventListener(type, () => log.push(type));
    standstill.set('pause', true);
    standstill.set('mute', true);
    // `mute` is still set, so taking `pause` away ends nothing: neither the key nor the step that
    // follows reaches a listener, and `deactivate` has come once for both reasons.
    standstill.set('pause', false);
    pressKey();
    step();
    expect(taken()).toEqual(['deactivate']);
    // A phone that is turned meanwhile leaves an empty canvas.
    const drawn = vi.spyOn(stage.__ctx, 'present');
    stage.__layout.fit();
    step();
    expect(drawn).toHaveBeenCalledOnce();
    standstill.set('mute', false);
    pressKey();
    frame();
    expect(taken()).toEqual(['keyDown', 'enterFrame']);
  });

  test('goes on with a touch if the host has forgotten it', () => {
    const now = vi.spyOn(performance, 'now').mockReturnValue(1000);
    standstill.onForgotten = () => standstill.set('pause', false);
    standstill.set('pause', true);
    const touch = (time: number): boolean => {
      now.mockReturnValue(time);
      canvas.dispatchEvent(new window.MouseEvent('mousedown'));
      return standstill.isOn;
    };
    // The pause begins at 1000. A touch 4000 ms later changes nothing; one 11000 ms after the
    // beginning calls `onForgotten`, which takes the pause away.
    expect([touch(5000), touch(12_000)]).toEqual([true, false]);
  });
});

test('an unloaded movie is forgotten when none of its objects is left', () => {
  const movie = { uid: 77, unregister: () => log.push('unregistered'), getHash: () => 'hash' } as any;
  DisplayObjectInternal.sSWFUidUsage[77] = 1;
  Stage.__addSWFUnregister(movie);
  frame();
  expect([taken(), Stage.__getSWFUnregisterByHash('hash')]).toEqual([[], movie]);
  // With the count at 1 the frame before kept the movie. At 0 the next frame unregisters it, and
  // its hash no longer finds anything.
  DisplayObjectInternal.sSWFUidUsage[77] = 0;
  frame();
  expect([taken(), Stage.__getSWFUnregisterByHash('hash')]).toEqual([['unregistered'], null]);
});

test('a clip whose movie is gone is stopped instead of played', () => {
  const orphan = play('orphan');
  // No movie is registered under this number. The exit step then stops the clip with it and leaves
  // out the clip's own `__exitInternal`, which would have written to the log.
  orphan.__internal.__swfUID = 78;
  orphan.__stopAllMovieClips = (forUnload, uid) => log.push(`stopped ${forUnload} ${uid}`);
  stage.__exitInternal(0);
  expect(taken()).toEqual(['stopped true 78']);
});

test('there is one stage, and it needs a document', () => {
  expect(() => new Stage(DisplayObject)).toThrow('Multiple Stage instances are not supported.');
  expect(Stage.current).toBe(stage);
});
