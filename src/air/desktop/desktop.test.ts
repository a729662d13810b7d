/*
 * Tests the desktop classes on a machine that has no disk, dock or programs to offer. Hooks and
 * getters are replaced on prototypes or single objects where a test needs an answer from outside.
 * Time is faked: file promises, late events and the watch for idle users go on only when a test
 * advances the clock, so the number of milliseconds decides what has happened by each check.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { ByteArray } from '../../core/utils/ByteArray';
import { XML } from '../../core/xml/XML';
import { Event } from '../../events/Event';
import { EventDispatcher } from '../../events/EventDispatcher';
import type { ErrorEvent } from '../../events/loading/ErrorEvent';
import { HTTPStatusEvent } from '../../events/loading/HTTPStatusEvent';
import { scheduler } from '../../kernel/scheduler';
import { File } from '../filesystem/File';
import { Clipboard } from './Clipboard';
import { FilePromiseManager } from './FilePromiseManager';
import { DockIcon, Icon, InteractiveIcon, SystemTrayIcon } from './icons';
import { resolvePath } from './MacFilePromiseWrapper';
import { NativeApplication } from './NativeApplication';
import { NativeProcess, NativeProcessStartupInfo } from './NativeProcess';
import { Updater } from './Updater';

beforeEach(() => {
  // The clock is faked before the scheduler starts, so that the timers it sets up follow the
  // advances in the tests.
  vi.useFakeTimers();
  scheduler.__start();
});

/** Makes it look as if there were files at these paths. */
const pretendFiles = (...paths: string[]): void => {
  // Replaces the getter for all files. It is a function and not an arrow because it needs the file
  // as this; paths are compared in full, and one that isn't listed doesn't exist.
  vi.spyOn(File.prototype, 'exists', 'get').mockImplementation(function (this: File) {
    return paths.includes(this.nativePath!);
  });
};

// The first free number from 2 on goes before the extension: a.txt and a(2).txt are taken, so
// a(3).txt is next. The dot in a.b belongs to a folder and is no extension, and a leading slash
// still stays below /drop.
test.each([
  ['a.txt', '/drop/a(3).txt'],
  ['notes', '/drop/notes(2)'],
  ['a.b/notes', '/drop/a.b/notes(2)'],
  ['/deep/x', '/drop/deep/x'],
])('the file for %s is %s', (path, target) => {
  pretendFiles('/drop/a.txt', '/drop/a(2).txt', '/drop/notes', '/drop/a.b/notes');
  expect(resolvePath(new File('/drop'), path).nativePath).toBe(target);
});

// The last two lead to the folder itself, which is refused just like a path that climbs out of it.
test.each(['../../x', 'a/../..', '.', '/'])('nothing is written to %s', path =>
  expect(() => resolvePath(new File('/drop'), path)).toThrow('must lie in the folder'),
);

/** A promise and the source of its data. */
function promise(relativePath: string, isAsync: boolean) {
  // Only the marker property makes this dispatcher count as a data input. It has no bytes to give,
  // so what happens next depends on the events that a test dispatches.
  const source = Object.assign(new EventDispatcher(), { bytesAvailable: 0, implements_flash_utils_IDataInput: true });
  const errors: ErrorEvent[] = [];
  return {
    implements_flash_desktop_IFilePromise: true,
    relativePath,
    isAsync,
    source,
    errors,
    open: vi.fn(() => (isAsync ? source : new ByteArray())),
    close: vi.fn(),
    // Collected instead of thrown, so that a test can tell which promise was told of which error.
    reportError: (event: ErrorEvent) => errors.push(event),
  };
}
function drop(...promises: unknown[]): boolean {
  const clipboard = new Clipboard();
  // Without promises the format isn't set at all, and addPromises then returns false.
  if (promises.length) clipboard.setData('air:file promise list', promises);
  return new FilePromiseManager().addPromises(clipboard, '/drop');
}

test('files are written one after the other, and two at once of those that take time', () => {
  expect(drop()).toBe(false);
  const [a, b] = [promise('a', false), promise('b', false)];
  const slow = [promise('1', true), promise('2', true), promise('3', true)];
  // The text among the promises is passed over and doesn't spoil the rest.
  expect(drop(a, 'text', b, ...slow)).toBe(true);
  const opened = (): number[] => [a, b, ...slow].map(({ open }) => open.mock.calls.length);
  vi.advanceTimersByTime(130);
  // Counts stand in the order a, b, 1, 2, 3. The plain promise b waits for a, while the slow ones
  // fill two places of their own and leave the third waiting.
  expect(opened()).toEqual([1, 0, 1, 1, 0]);
  vi.advanceTimersByTime(130);
  expect(opened()).toEqual([1, 1, 1, 1, 0]);
  // A redirect is not the end of a download, so status 302 frees no place. Status 404 does, and
  // the third promise opens, without an error being reported to the second.
  slow[1]!.source.dispatchEvent(new HTTPStatusEvent(HTTPStatusEvent.HTTP_STATUS, false, false, 302));
  expect(opened()[4]).toBe(0);
  slow[1]!.source.dispatchEvent(new HTTPStatusEvent(HTTPStatusEvent.HTTP_STATUS, false, false, 404));
  expect([opened()[4], slow[1]!.errors]).toEqual([1, []]);
});

test('a promise that brings nothing, or nothing more, gives its place free', () => {
  const slow = [promise('1', true), promise('2', true), promise('3', true)];
  const empty = { ...promise('4', false), open: () => null };
  drop(...slow, empty);
  vi.advanceTimersByTime(200);
  // A null from open() is reported as error 1.
  expect(empty.errors.map(({ errorID }) => errorID)).toEqual([1]);
  // The extra second leaves room for the check to run after the timeout. The first slow promise
  // then gets error 3, and the third takes a place.
  vi.advanceTimersByTime(FilePromiseManager.DATA_EVENT_TIMEOUT + 1000);
  expect(slow[0]!.errors.map(({ type, errorID }) => [type, errorID])).toEqual([['ioError', 3]]);
  expect(slow[2]!.open).toHaveBeenCalledTimes(1);
});

// The rows are written with JavaScript escapes. In the last one a\"b becomes a\\\"b: the backslash
// is doubled to stand for itself, and one more escapes the quote.
test.each([
  ['plain', 'plain'],
  ['', '""'],
  ['a b', '"a b"'],
  ['a\tb', '"a\tb"'],
  ['say"x"', 'say\\"x\\"'],
  ['C:\\my dir\\', '"C:\\my dir\\\\"'],
  ['a\\"b', 'a\\\\\\"b'],
])('%j is written as %j on a command line', (argument, text) =>
  expect(new NativeProcess().escapeArgumentIfNeeded(argument)).toBe(text),
);

test('no program starts, and no update', () => {
  const info = new NativeProcessStartupInfo();
  expect([NativeProcess.isSupported, new NativeProcess().running, info.workingDirectory]).toEqual([
    true,
    undefined,
    null,
  ]);
  // The fresh info has no executable, so this fails before the hook is asked; the setter in the
  // next check does reach it.
  expect(() => new NativeProcess().start(info)).toThrow('does not specify a valid executable file');
  expect(() => (info.executable = new File('/bin/ls'))).toThrow('does not implement isValidExecutable');
  expect(() => (info.workingDirectory = new File('/'))).toThrow('does not specify a valid directory');
  expect(() => new NativeProcess().closeInput).toThrow('does not implement closeInput');
  expect(() => Updater.isSupported).toThrow('does not implement _checkSupported');
  const launched: unknown[] = [];
  // push returns the new length, here 4, which update() takes as a successful launch, so it goes
  // on to exit().
  const updater = Object.defineProperty(new Updater(), '_launch', {
    value: (list: unknown[]) => launched.push(...list),
  });
  updater.update(new File('/a b.air'), '1" -x');
  // The version stays one entry despite its quote and space. The undefined is _thisApplication,
  // which is an empty member.
  expect(launched).toEqual(['-update', undefined, '/a b.air', '1" -x']);
});

test('icons outside the page', () => {
  const icon = new Icon();
  const bitmaps = [1];
  icon.bitmaps = bitmaps;
  expect(icon.bitmaps).toBe(bitmaps);
  expect(() => (icon.bitmaps = 'a' as never)).toThrow('cannot convert a to Array');
  expect(() => new InteractiveIcon().width).toThrow();
  const tray = new SystemTrayIcon();
  tray.bitmaps = [];
  // The tray icon takes the array without complaint but doesn't keep it.
  expect([tray.bitmaps, new DockIcon().width, SystemTrayIcon.MAX_TIP_LENGTH]).toEqual([undefined, undefined, 63]);
});

test('who listens late hears why the application was called', () => {
  const application = new NativeApplication();
  application.queuedEvents.push(new Event('invoke'), new Event('browserInvoke'));
  const heard: unknown[] = [];
  const listener = (event: Event): void => void heard.push(event.type, event.target === application);
  application.addEventListener('invoke', listener);
  // Adding the listener is what releases the queued event, and removing it at once doesn't call
  // that back. Nothing arrives before the timers run, and browserInvoke, which nobody asked for,
  // isn't heard.
  application.removeEventListener('invoke', listener);
  expect(heard).toEqual([]);
  vi.advanceTimersByTime(100);
  expect(heard).toEqual(['invoke', true]);
});

test('the application notices when nobody is there, and when he is back', () => {
  const application = new NativeApplication();
  let silence = 0;
  // An own property hides the inherited one, so the test sets the seconds of silence through a
  // variable.
  Object.defineProperty(application, 'timeSinceLastUserInput', { get: () => silence });
  application.idleThreshold = 10;
  const heard: string[] = [];
  const listener = (event: Event): void => void heard.push(event.type);
  // Removing a listener that was never added must not upset the watch that starts below.
  application.removeEventListener('userIdle', listener);
  for (const type of ['userIdle', 'userPresent']) application.addEventListener(type, listener);
  silence = 4;
  // Four seconds of silence are below the threshold of 10, so nothing is heard yet. Exactly 10 is
  // enough for userIdle, and it comes once.
  vi.advanceTimersByTime(10_100);
  silence = 10;
  vi.advanceTimersByTime(6100);
  expect(heard).toEqual(['userIdle']);
  silence = 0;
  vi.advanceTimersByTime(600);
  expect(heard).toEqual(['userIdle', 'userPresent']);
  application.removeEventListener('userIdle', listener);
  silence = 99;
  vi.advanceTimersByTime(60_000);
  expect(heard).toHaveLength(2);
});

test('types of files are those of the descriptor', () => {
  const application = new NativeApplication();
  const descriptor = new XML(`<application xmlns="http://a.example/1"><fileTypes><fileType><name>Save</name>
    <extension>SAV</extension><icon><image16x16>a.png</image16x16></icon></fileType></fileTypes></application>`);
  // Without support for default applications the answer is false, even for an extension that no
  // descriptor knows.
  expect(application.isSetAsDefaultApplication('x')).toBe(false);
  Object.defineProperties(application, {
    applicationDescriptor: { value: descriptor },
    supportsDefaultApplication: { value: true },
    _hasBundleIdentifier: { value: () => true },
    _isSetAsDefaultApplication: { value: (_path: string, extension: string, name: string) => `${extension} ${name}` },
  });
  // Case doesn't matter: SAV in the descriptor is found as sav. There is one entry for each of
  // four sizes, empty where the descriptor names no picture.
  expect(application.getKnownExtensionIcons('sav')).toEqual(['a.png', '', '', '']);
  expect(application.isSetAsDefaultApplication('Sav')).toBe('sav Save');
  for (const extension of ['AIR', 'txt'])
    expect(() => application.verifyKnownExtension(extension)).toThrow('One of the parameters is invalid.');
});
