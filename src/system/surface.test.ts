/*
 * Checks what a program sees of runtime classes that have little or nothing behind them, from
 * workers and samplers to printing, sensors and locks. Their members answer in one of three ways:
 * with a plain value such as false, 0 or null, with undefined, or by throwing as not implemented.
 * Arguments are converted even where nothing is done with them, so a wrong type still throws
 * 'cannot convert'. The functions of the sampler are imported only for their registration and are
 * then found by name.
 */
import { expect, test } from 'vitest';
import { Point } from '../core/geom/Point';
import { Rectangle } from '../core/geom/Rectangle';
import { QName } from '../core/xml/QName';
import { XML } from '../core/xml/XML';
import { Shape } from '../display/Shape';
import { Sprite } from '../display/Sprite';
import { Event } from '../events/Event';
import { definitionOf, type Fn } from '../kernel/class';
import { AccessibilityImplementation } from './AccessibilityImplementation';
import { ActionGenerator, KeyboardAutomationAction, MouseAutomationAction, StageCaptureEvent } from './automation';
import { Condition, Mutex } from './concurrency';
import { ApplicationInstaller, SystemUpdater } from './installers';
import { PrintJob, PrintJobOptions } from './printing';
import { getSize } from './sampler/getSize';
import './sampler/functions';
import { ClassFactory, NewObjectSample, Sample, StackFrame } from './sampler/records';
import { Accelerometer, DeviceRotation, RemoteNotifier } from './sensors';
import { MessageChannel, Worker, WorkerDomain } from './workers';

test('there are no workers, and nobody listens to them', () => {
  const worker = new Worker();
  worker.addEventListener('workerState', null);
  // The listener was not kept, so the inherited hasEventListener answers false. state is a String
  // and therefore null, where a Boolean would be false.
  expect([worker.hasEventListener('workerState'), worker.terminate(), worker.state]).toEqual([false, false, null]);
  worker.setSharedProperty('a', 1);
  // The value set just before is not stored, so reading it back gives undefined.
  expect([worker.getSharedProperty('a'), Worker.current, WorkerDomain.isSupported]).toEqual([undefined, null, false]);
  const channel = new MessageChannel();
  expect([String(channel), channel.receive(), channel.messageAvailable]).toEqual([
    '[object MessageChannel]',
    undefined,
    false,
  ]);
  expect(() => worker.createMessageChannel(channel)).toThrow('cannot convert');
});

const loop: Record<string, unknown> = { text: 'ab' };
// The object now holds itself. The text counts 2 × 2 = 4 bytes and meeting the object again adds
// 0, which makes 4; without the set of counted objects the walk would not end.
loop.self = loop;
// Only values count, not keys: [1, 'ab', null] is 8 + 4 + 0 = 12, and the nested object is 8 for
// the number plus 2 for 'x', so 10.
test.each([
  [null, 0],
  [undefined, 0],
  [NaN, 8],
  [true, 4],
  ['abc', 6],
  [[1, 'ab', null], 12],
  [{ a: 1, b: { c: 'x' } }, 10],
  [() => {}, 0],
  [loop, 4],
])('%o takes %i bytes', (value, size) => expect(getSize(value)).toBe(size));

test('samples and frames', () => {
  // An empty file name counts as none, so no brackets are printed.
  const frame = Object.assign(new StackFrame(), { name: 'run', file: '' });
  expect(String(frame)).toBe('run()');
  expect(String(Object.assign(frame, { file: 'A.as' }))).toBe('run()[A.as:0]');
  const sample = new NewObjectSample();
  expect([sample.size, sample.object, sample.time, ClassFactory.SampleClass === Sample]).toEqual([
    0,
    undefined,
    NaN,
    true,
  ]);
  const call = (name: string, ...values: unknown[]): unknown => definitionOf<Fn>(`flash.sampler::${name}`)!(...values);
  // The count is 0 whatever the member, but its name must be a QName; the plain string in the next
  // check is refused.
  expect([call('getInvocationCount', {}, new QName('a')), call('getSamples')]).toEqual([0, null]);
  expect(() => call('isGetterSetter', {}, 'a')).toThrow('cannot convert a to QName');
  expect(() => call('setSamplerCallback', null)).toThrow();
});

test('nothing is printed, installed or measured', () => {
  const job = new PrintJob();
  job.addPage(new Sprite(), new Rectangle(), new PrintJobOptions(true));
  expect([job.start(), job.paperWidth, PrintJob.isSupported]).toEqual([false, undefined, false]);
  expect(() => job.addPage(new Shape())).toThrow('cannot convert');
  expect(ApplicationInstaller.stringsDigest(new XML('<a/>'))).toBe(null);
  expect(() => ApplicationInstaller.iconDigest('a')).toThrow('cannot convert');
  const heard: string[] = [];
  const updater = new SystemUpdater();
  for (const type of ['ioError', 'complete']) updater.addEventListener(type, event => heard.push(event.type));
  updater.update('system');
  expect(heard).toEqual([]);
  // update makes nothing happen, so the events are sent by hand through the product manager.
  // diskError arrives as ioError, complete under its own name.
  for (const type of ['diskError', 'complete']) updater._pm.dispatchEvent(new Event(type));
  expect(heard).toEqual(['ioError', 'complete']);
  expect([new Accelerometer().muted, new DeviceRotation().muted]).toEqual([false, undefined]);
  // The method is only read, not called, and that is enough to throw.
  expect(() => new RemoteNotifier().subscribe).toThrow('does not implement subscribe');
});

test('records for drivers and threads', () => {
  // delta is cut to a whole number, 3.7 to 3, while the stage coordinates keep their fractions.
  const action = new MouseAutomationAction('mouseWheel', 10.5, 20.25, 3.7);
  expect([action.type, action.stageX, action.delta, new MouseAutomationAction('a').stageY]).toEqual([
    'mouseWheel',
    10.5,
    3,
    0,
  ]);
  // keyCode is a uint, so -1 wraps round to 2^32 - 1.
  expect(new KeyboardAutomationAction('keyUp', -1).keyCode).toBe(4294967295);
  expect(() => new ActionGenerator().generateAction(action)).toThrow('does not implement generateActions');
  const event = new StageCaptureEvent('capture', false, false, 'a.png', 7, 1.5).clone();
  expect(event).toMatchObject({ url: 'a.png', checksum: 7, pts: 1.5 });
  // pts outlives the clone but has no place in the text.
  expect(String(event)).toBe('[StageCaptureEvent type="capture" bubbles=false cancelable=false eventPhase=2 url="a.png" checksum=7]'); // prettier-ignore
  const mutex = new Mutex();
  const condition = new Condition(mutex);
  expect([condition.mutex === mutex, condition.wait(5000), mutex.tryLock()]).toEqual([true, false, false]);
  expect(() => new Condition(action)).toThrow('cannot convert');
  const accessibility = new AccessibilityImplementation();
  expect([accessibility.isLabeledBy(null), accessibility.get_accRole(1), accessibility.errno]).toEqual([false, 0, 0]);
  expect(() => accessibility.isLabeledBy(new Point())).toThrow('cannot convert');
  const sprite = new Sprite();
  sprite.accessibilityImplementation = accessibility;
  // The setter accepts a fitting object without keeping it, and still refuses a sprite.
  expect(sprite.accessibilityImplementation).toBe(null);
  expect(() => (sprite.accessibilityImplementation = sprite)).toThrow('cannot convert');
});
