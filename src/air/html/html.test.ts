/*
 * Tests the HTML classes without a page engine. Hooks that the classes only declare are filled in
 * by implement, which notes the calls in an array that the test then compares with what the engine
 * should have heard. Stub serves where a test needs a loader, and load builds a ResourceLoader
 * whose start function the test calls itself. Time is faked before each test, so delayed steps run
 * only when a test advances the clock.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { Matrix } from '../../core/geom/Matrix';
import { Point } from '../../core/geom/Point';
import { Rectangle } from '../../core/geom/Rectangle';
import type { XML } from '../../core/xml/XML';
import { Sprite } from '../../display/Sprite';
import { Event } from '../../events/Event';
import { KeyboardEvent } from '../../events/input/KeyboardEvent';
import { MouseEvent } from '../../events/input/MouseEvent';
import { HTTPStatusEvent } from '../../events/loading/HTTPStatusEvent';
import { NativeMenu } from '../../events/ui/NativeMenu';
import { scheduler } from '../../kernel/scheduler';
import { URLRequest } from '../../net/URLRequest';
import { URLRequestHeader } from '../../net/URLRequestHeader';
import { URLStream } from '../../net/URLStream';
import { ApplicationDomain } from '../../system/ApplicationDomain';
import { HTMLHost } from './HTMLHost';
import { HTMLLoader } from './HTMLLoader';
import { HTMLPopupWindow } from './HTMLPopupWindow';
import { boxOfItems, styleOnStage } from './optionList';
import { transformRect } from './pictures';
import { ControlInitializationError, HTMLHistoryItem, HTMLWindowCreateOptions } from './records';
import { ResourceLoader } from './ResourceLoader';
import { Package } from './script/Package';
import { PropertyEnumHelper } from './script/PropertyEnumHelper';
import { __HTMLScriptFunction, __HTMLScriptObject } from './script/ScriptWrapper';

beforeEach(() => {
  // The fake timers must be in place before the scheduler starts, or timers that it sets on
  // starting would be real ones, which advanceTimersByTime does not move.
  vi.useFakeTimers();
  scheduler.__start();
});

type Calls = unknown[][];
/** Gives an object or class members that it only declares: they note down their calls and answer from the table. */
function implement(target: object, calls: Calls, answers: Record<string, unknown>): void {
  for (const [name, answer] of Object.entries(answers))
    Object.defineProperty(target, name, {
      configurable: true,
      writable: true,
      // An arrow function, so the receiver is not noted: to tell two objects apart, give them
      // separate arrays.
      value: (...values: unknown[]) => {
        calls.push([name, ...values]);
        return answer;
      },
    });
}

/** A loader that only stands for one, with an engine that takes whatever it gets. */
class Stub extends HTMLLoader {}
// On the prototype the flag can already be read while the inherited constructor runs. A field of
// Stub would be set only after super() returns.
Object.defineProperty(Stub.prototype, 'm_isStub', { value: true, writable: true });

test('loaders of pages fail where their menus end', () => {
  expect(() => new HTMLLoader()).toThrow('does not implement initHTMLEngine');
  class WithEngine extends (HTMLLoader as new () => any) {}
  // Hooks go on the subclass, so HTMLLoader itself stays without them for the other tests.
  implement(WithEngine.prototype, [], { initHTMLEngine: undefined });
  for (const name of ['paintsDefaultBackground', 'onLeftMouseDown'])
    expect(() => new HTMLLoader()[name as never]).toThrow();
  // Gives six names, from onLeftMouseDown to onRightMouseUp.
  const listeners = ['Left', 'Middle', 'Right'].flatMap(side => [`on${side}MouseDown`, `on${side}MouseUp`]);
  const others =
    'onMouseOut onKeyFocusChange onCopy onCut onPaste onSelectAll onTextInput onPaintTimer onPDFErrorTimer ' +
    'onHTMLBoundsChangeTimer onCompleteTimer paintsDefaultBackground';
  for (const name of [...listeners, ...others.split(' ')]) implement(WithEngine.prototype, [], { [name]: undefined });
  // With these hooks filled in, the constructor gets past the engine and fails at its context menu
  // instead.
  expect(() => new WithEngine()).toThrow('to flash.ui::ContextMenu');
});

test('the engine hears of keys once, and of the mouse where it is', () => {
  const loader = new Stub();
  const calls: Calls = [];
  implement(loader, calls, {
    nativeOnKeyDown: true,
    nativeOnKeyUp: false,
    nativeOnMouseMove: true,
    nativeWindowGlobalToScreen: new Point(100.5, 50),
  });
  // The listener hands the event to onKeyDown by hand. Two events must give exactly two notes, so
  // a second route to the engine would show up here as extra ones.
  loader.addEventListener('keyDown', event => loader.onKeyDown(event as KeyboardEvent));
  const key = new KeyboardEvent('keyDown', true, true, 65, 65);
  // The engine answers true for the key, and the event comes back as cancelled: dispatchEvent
  // gives false.
  expect(loader.dispatchEvent(key)).toBe(false);
  loader.dispatchEvent(new KeyboardEvent('keyDown', true, true, 65, 65));
  // The last argument differs between the two presses: false for the first, true for the second,
  // with no key up between them.
  expect(calls.map(call => call[call.length - 1])).toEqual([false, true]);
  // Emptied in place, because the hooks hold on to this very array.
  calls.length = 0;
  loader.onMouseMove(new MouseEvent('mouseMove', true, false, 2.5, -2.5));
  // Halves round upwards, as with Math.round: 2.5 becomes 3, -2.5 becomes -2, and 100.5 on the
  // screen becomes 101. The move is the second note, since another hook is called before it.
  expect(calls[1]!.slice(0, 5)).toEqual(['nativeOnMouseMove', 3, -2, 101, 50]);
});

test('a page’s picture has its size', () => {
  const loader = new Stub();
  expect(loader._isSimpleMatrix()).toBe(true);
  loader.scaleX = 2;
  expect(loader._isSimpleMatrix()).toBe(false);
  // The loader has been given no width or height, so no bitmap is made and the dirty rectangle
  // stays empty.
  loader.ensureBitmap();
  expect([loader.m_BitmapData, loader.m_currDirtyRect.width]).toEqual([null, 0]);
  // The mirrored x edges 10 and 40 become -10 and -40. The smaller one is the new x, and the width
  // stays 30.
  expect(transformRect(new Rectangle(10, 20, 30, 40), new Matrix(-1))).toMatchObject({ x: -40, y: 20, width: 30 });
  expect(() => loader.addSubMenuItems(new NativeMenu(), [{ title: 'a', separator: false, enabled: true }])).toThrow();
});

test('a host does for its page what its window can', () => {
  // Before it has a control the host must bear these calls quietly: no title is set, nothing is
  // closed, and windowRect is null.
  const host = new HTMLHost();
  host.updateTitle('x');
  host.windowClose();
  expect([host.windowRect, new HTMLHost(false).createWindow(new HTMLWindowCreateOptions())]).toEqual([null, null]);
  const window = { closed: false, title: '', bounds: new Rectangle(1, 2, 3, 4), close: vi.fn() };
  const loader = new Stub();
  let location = 'http://a.example/';
  // A getter, so that the host sees each later change of the variable location.
  Object.defineProperties(loader, { stage: { value: { nativeWindow: window } }, location: { get: () => location } });
  host.setHTMLControl(loader);
  // A host takes its control once; even the same loader is refused the second time.
  expect(() => host.setHTMLControl(loader)).toThrow('One of the parameters is invalid.');
  host._titlePrefix = 'Page: ';
  host.updateTitle('x');
  expect([window.title, host.windowRect]).toEqual(['Page: x', window.bounds]);
  // For an app: address the prefix is left out, so the title is "x" and not "Page: x". The
  // capitals check that the case of the scheme does not matter.
  location = 'APP:/a.html';
  host.updateTitle('x');
  expect(window.title).toBe('x');
  // A window that is already closed must not be closed again.
  window.closed = true;
  host.windowClose();
  expect(window.close).not.toHaveBeenCalled();
});

test('records of pages', () => {
  const options = new HTMLWindowCreateOptions();
  // toEqual counts NaN as equal to NaN, which === would not.
  expect([options.width, options.scrollBarsVisible, options.fullscreen]).toEqual([NaN, true, false]);
  // The 1 given for isPost is turned into true.
  expect(new HTMLHistoryItem('a', 'b', 1, 'c')).toMatchObject({ url: 'a', originalUrl: 'b', isPost: true, title: 'c' });
  const error = new ControlInitializationError();
  expect([error.message, error.errorID, error instanceof ControlInitializationError]).toEqual([
    'HTMLLoader failed to initialize',
    0,
    true,
  ]);
});

test('the options of a page are texts, whatever is in them', () => {
  const popup = new HTMLPopupWindow(new Stub(), () => {}, () => {}, 12); // prettier-ignore
  popup.addGroupLabel('<b>', 0, true);
  // Markup in an option's text has to end up escaped, or the page of the list would run it as a
  // script.
  popup.addOption('<script>steal()</script> & co', 2, true, false, true);
  // Both selected and disabled: disabled wins, so the class is DisabledPopupItem and there is no
  // onclick.
  popup.addOption('b', 3, true, true, false);
  popup.addSeparator(4);
  const text = popup.m_popupContent.toXMLString();
  expect(text).toContain('&lt;script&gt;steal()&lt;/script&gt; &amp; co');
  // The first div is the container of the list, so it is skipped below. Three others are left for
  // four added items, as the separator is not a div.
  const items = popup.m_popupContent.descendants('div').__iterator(true) as XML[];
  expect(items.slice(1).map(item => [String(item.attribute('class')), String(item.attribute('onclick'))])).toEqual([
    ['DisabledGroupLabel', ''],
    ['SelectedGroupPopupItem', 'onClickPopup( 2 )'],
    ['DisabledPopupItem', ''],
  ]);
  // The page's own start value, -1, does not match, because \d takes no minus sign. The one match
  // comes from option 2; the disabled option 3 must not add another.
  expect(String(popup.m_popupContent.descendants('script')).match(/selectedIndex = \d;/g)).toEqual([
    'selectedIndex = 2;',
  ]);
});

// In the first row the height is cut from 500 to 400, plus 2 of border, and 300 gains 16 for the
// scroll bar. In the second, 150 is below the least width of 200, so the width is 200 + 2.
test.each([
  [300, 500, 316, 402],
  [150, 100, 202, 102],
])('a list of %i × %i options takes %i × %i', (itemsWidth, itemsHeight, width, height) =>
  expect(boxOfItems({ width: itemsWidth, height: itemsHeight }, 200, new Point(2, 2))).toEqual({ width, height }),
);

test('over the stage a list lies in the middle, or takes all the room', () => {
  const stage = { width: 800, height: 600 };
  // The top is (600 - 402) / 2 = 99, and the border of 2 is taken off both sizes. At 600 the list
  // is as high as the stage, so the other branch starts it at 0.
  expect(styleOnStage(402, stage, new Point(2, 2))).toMatchObject({ top: '99px', height: '400px', width: '798px' });
  expect(styleOnStage(600, stage, new Point(2, 2))).toMatchObject({ top: '0px', height: '598px' });
});

test('a click on an option is told, and closes the list', () => {
  const dismiss = vi.fn();
  const popup = new HTMLPopupWindow(new Stub(), dismiss, () => {}, 12);
  const calls: Calls = [];
  implement(popup, calls, { nativeOnItemClicked: undefined });
  // An index of -1 closes the list but is not passed on, so there are two dismissals and one note.
  popup.popupClickHandler(-1);
  popup.popupClickHandler(2);
  expect([calls, dismiss.mock.calls.length]).toEqual([[['nativeOnItemClicked', 2]], 2]);
});

/** Loads a request for an engine that takes whatever it gets. */
function load(request: URLRequest, isForWebView = false) {
  const calls: Calls = [];
  // A new subclass for each call keeps the hooks of one test away from ResourceLoader and from
  // other tests.
  class Loading extends ResourceLoader {}
  const answers =
    'nativeInit nativeReceivedResponse nativeReceivedData nativeReceivedRawDataURLBuffer nativeReceivedAllData';
  for (const name of `${answers} nativeDidFail nativeReceivedRedirect nativeReleaseClient nativeIsSynchronous`.split(
    ' ',
  ))
    implement(Loading.prototype, calls, { [name]: undefined });
  // These two answer true, and their calls go to an array that is thrown away, so they don't
  // appear in the notes that tests compare.
  implement(Loading.prototype, [], { nativeCanLoadDataURL: true, nativeIsPlatformAIR20: true });
  const loader = new Loading(request, null, isForWebView) as any;
  // The constructor already calls a hook, with the start function as its second argument. Taking
  // that note out lets the tests count from the first call after construction.
  const start = calls.shift()![2] as () => void;
  return { loader, calls, start, names: () => calls.map(([name]) => name) };
}

test.each([
  ['data:text/plain;BASE64,YQ==', 'YQ==', true],
  ['data:text/plain,a;base64,b', 'a;base64,b', false],
])('%s is handed over as it is', (url, text, isBase64) => {
  // The first address shows that the case of BASE64 does not matter. In the second the first comma
  // ends the header, so the later ";base64" is part of the text. In neither is the text decoded
  // here.
  const { calls, start } = load(new URLRequest(url));
  start();
  // Right after the start only the question about synchronous loading has been asked; the data
  // come after a delay.
  expect(calls).toEqual([['nativeIsSynchronous']]);
  vi.advanceTimersByTime(5);
  expect([String(calls[1]![1]), calls[1]![2], calls.slice(2).map(([name]) => name)]).toEqual([
    text,
    isBase64,
    ['nativeReceivedAllData', 'nativeReleaseClient'],
  ]);
});

test('a stream’s data reach the engine, with one answer and one end', () => {
  const { loader, names, start } = load(new URLRequest('http://a.example/'));
  const stream = loader.m_URLStream as URLStream;
  // Nothing goes over the network: the test fills the stream and sends its events itself.
  const loading = vi.spyOn(stream, 'load').mockReturnValue();
  start();
  expect(loading).toHaveBeenCalledTimes(1);
  stream._input.writeUTFBytes('hello');
  // Writing has moved the position to the end, so without this there would be nothing left to
  // read.
  stream._input.position = 0;
  stream.dispatchEvent(new Event('progress'));
  stream.dispatchEvent(new Event('complete'));
  // The second complete must add nothing: one nativeReceivedAllData, one release.
  stream.dispatchEvent(new Event('complete'));
  expect(names()).toEqual([
    'nativeReceivedResponse',
    'nativeReceivedData',
    'nativeReceivedAllData',
    'nativeReleaseClient',
  ]);
});

test('where a request may go', () => {
  const urlOf = (url: string, isForWebView = false): string =>
    load(new URLRequest(url), isForWebView).loader.m_URLRequest.url;
  // An unsupported scheme is swapped for about:blank, and so is app: when the request is for a web
  // view.
  expect([urlOf('gopher://a'), urlOf('app:/a', true), urlOf('app:/a')]).toEqual([
    'about:blank',
    'about:blank',
    'app:/a',
  ]);
  const request = new URLRequest('http://a.example/');
  request.requestHeaders = [new URLRequestHeader('accept-language', 'fr')];
  const { loader, calls } = load(request);
  // The caller's own request keeps its single header; nothing is added to it or replaced in it.
  expect(request.requestHeaders.map(({ value }) => value as string)).toEqual(['fr']);
  const answer = (status: int, location: string): void => {
    const event = new HTTPStatusEvent(HTTPStatusEvent.HTTP_RESPONSE_STATUS, false, false, status);
    event.responseHeaders = [new URLRequestHeader('Location', location)];
    loader.onHTTPStatus(event);
  };
  // The relative location is resolved against the address of the request before the engine is told
  // of it.
  answer(302, '/b');
  expect([calls[0]![0], (calls[0]![1] as URLRequest).url, calls[0]![2]]).toEqual([
    'nativeReceivedRedirect',
    'http://a.example/b',
    300,
  ]);
  expect(calls[1]![0]).toBe('nativeDidFail');
  calls.length = 0;
  // A redirect from http to a file fails at once, without a nativeReceivedRedirect.
  answer(301, 'file:///etc/passwd');
  expect(calls.map(([name]) => name)).toEqual(['nativeDidFail']);
});

test('packages lead to classes', () => {
  const domain = ApplicationDomain.currentDomain;
  // The name "x" is ignored for a package without a parent, so the full name of the root is null.
  const root = new Package(null, 'x', domain);
  const display = new Package(new Package(root, 'flash', domain), 'display', domain);
  expect([root.getFullyQualifiedPackageName(), display.getFullyQualifiedName('Sprite')]).toEqual([
    null,
    'flash.display.Sprite',
  ]);
  // The in operator finds any name in a package, even one that leads nowhere, while a loop over
  // the package finds none.
  expect([(display as any).Sprite, 'x' in display, [...display.__iterator(false)]]).toEqual([Sprite, true, []]);
  expect(() => (root as any).flash).toThrow('There is no engine');
  expect(() => display.callProperty('none')).toThrow('flash.display.none is not a function.');
  expect(() => new Package(root, null, domain)).toThrow('Only the root package may have null name.');
});

test('the names of a script’s value are gone through by odd numbers', () => {
  const names = ['a', 'b', 'c'];
  const helper = new PropertyEnumHelper(add => names.forEach(add), name => `value ${name}`); // prettier-ignore
  expect([0, 1, 3, 5].map(index => helper.nextNameIndex(index))).toEqual([1, 3, 5, 0]);
  // An index of 0 is shifted to place 0 and gives "a" as well; -2 leads to place -1, where there
  // is no name.
  expect([1, 3, 5, 0, -2].map(index => helper.nextName(index))).toEqual(['a', 'b', 'c', 'a', null]);
  expect([helper.nextValue(3), helper.nextValue(9)]).toEqual(['value b', undefined]);
  const failing = new PropertyEnumHelper(() => {
    throw new Error();
  }, String);
  // When the listing throws, no names are kept, so the loop ends before it begins.
  expect([failing.nextNameIndex(0), failing.nextNameIndex(1)]).toEqual([0, 0]);
});

test('values of scripts tell their pages once what has happened', () => {
  expect(() => new __HTMLScriptObject()).toThrow('does not implement nativeInit');
  class Fake extends (__HTMLScriptFunction as new () => any) {}
  const given: Calls = [];
  // The hook must be on the prototype, because the constructor already calls nativeInit.
  implement(Fake.prototype, given, { nativeInit: undefined });
  const updates: Calls = [];
  // This one belongs on the class: operationComplete reaches it through the constructor of the
  // value.
  implement(Fake, updates, { nativeUpdateDirtyDocuments: undefined });
  const apply = new Fake();
  const script = new Fake();
  const calls: Calls = [];
  implement(script, calls, { nativeGetJSProperty: apply, nativeApply: 5 });
  expect(script.call('receiver', 1, 2)).toBe(5);
  // The first note is the lookup of the page's own apply; the second passes it on with the
  // receiver and the arguments of call gathered in an array.
  expect(calls[1]).toEqual(['nativeApply', apply, 'receiver', [1, 2]]);
  expect(() => (script.prototype = {})).toThrow('You cannot set the prototype');
  // Place 0 of a note is the name of the hook, so place 5 is the fifth function handed over,
  // operationComplete.
  const done = given[0]![5] as () => void;
  done();
  done();
  vi.advanceTimersByTime(100);
  // Both calls start the same timer, which stops itself when it fires, so there is one update.
  expect(updates).toHaveLength(1);
});
