import { beforeEach, expect, test, vi } from 'vitest';
import { ByteArray } from '../core/utils/ByteArray';
import { XML } from '../core/xml/XML';
import type { EventDispatcher } from '../events/EventDispatcher';
import { clock } from '../kernel/testing/clock';
import { FileFilter } from './FileFilter';
import { FileReference } from './FileReference';
import { FileReferenceList } from './FileReferenceList';

/** The pickers that are open, the last one first. */
let pickers: HTMLInputElement[];
beforeEach(() => {
  pickers = [];
  clock.stop();
  vi.spyOn(HTMLInputElement.prototype, 'click').mockImplementation(function (this: HTMLInputElement) {
    pickers.unshift(this);
  });
});

function choose(...files: File[]): void {
  const chosen = new DataTransfer();
  for (const file of files) chosen.items.add(file);
  pickers[0]!.files = chosen.files;
  pickers[0]!.dispatchEvent(new Event('change'));
}
const closePicker = (): boolean => window.dispatchEvent(new Event('focus'));

function hear(file: EventDispatcher): string[] {
  const log: string[] = [];
  for (const type of ['select', 'cancel', 'open', 'complete', 'ioError'])
    file.addEventListener(type, () => log.push(type));
  return log;
}

test.each([
  [null, ''],
  [['*.jpg;*.png', '*.tar.gz'], '.jpg,.png,.gz'],
  [['jpg', '', null], 'g'],
  [['*.txt', '*.*'], ''],
])('filters %j offer "%s"', (extensions, accept) => {
  new FileReference().browse(extensions && extensions.map(extension => new FileFilter('', extension!)));
  expect([pickers[0]!.accept, pickers[0]!.multiple]).toEqual([accept, false]);
  expect(() => new FileReference().browse('x' as never)).toThrow(expect.objectContaining({ errorID: 1034 }));
});

test('each picker gives one answer, whether the choice or the focus comes first', () => {
  const file = new FileReference();
  const log = hear(file);
  expect([file.name, file.type, file.size, file.data]).toEqual([undefined, undefined, 0, undefined]);
  for (const answer of [
    () => choose(new File(['abc'], 'notes.old.txt')),
    () => {
      closePicker();
      clock.frame(900);
      choose(new File(['abcd'], 'README'));
    },
  ]) {
    file.browse();
    answer();
    closePicker();
    clock.frame(2000);
    expect(log.splice(0)).toEqual(['select']);
  }
  expect([file.name, file.type, file.size]).toEqual(['README', 'E', 4]);
  file.browse();
  closePicker();
  clock.frame(900);
  expect(log).toEqual([]);
  clock.frame(200);
  pickers[0]!.dispatchEvent(new Event('cancel'));
  expect([log.splice(0), file.name]).toEqual([['cancel'], 'README']);
});

test('a choice counts, however late it comes', () => {
  const file = new FileReference();
  const log = hear(file);
  file.browse();
  closePicker();
  clock.frame(1100);
  choose(new File(['abc'], 'from the cloud'));
  expect([log, file.name]).toEqual([['cancel', 'select'], 'from the cloud']);
});

test('a list has all files in their order', () => {
  const list = new FileReferenceList();
  const log = hear(list);
  list.browse();
  expect([pickers[0]!.multiple, list.fileList]).toEqual([true, undefined]);
  choose(new File([], 'b'), new File([], 'a'));
  list.browse();
  choose();
  expect([log, list.fileList!.map(({ name }) => name)]).toEqual([
    ['select', 'cancel'],
    ['b', 'a'],
  ]);
});

test('a picked file is read; what cannot be read is an error', async () => {
  const file = new FileReference();
  const log = hear(file);
  const ends = () => vi.waitUntil(() => log.some(type => type !== 'open'));
  file.load();
  expect(log.splice(0)).toEqual(['ioError']);
  file.__fromFile(new File(['héro'], 'x')).load();
  await ends();
  expect([log.splice(0), file.data!.readUTFBytes(5)]).toEqual([['open', 'complete'], 'héro']);
  vi.spyOn(FileReader.prototype, 'readAsArrayBuffer').mockImplementation(function (this: FileReader) {
    setTimeout(() => this.dispatchEvent(new Event('error')));
  });
  file.load();
  await ends();
  expect(log).toEqual(['open', 'ioError']);
});

test('what is saved is offered as a file', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout'] });
  const saved: [name: string, content: Promise<string>][] = [];
  const links: string[] = [];
  const makeAddress = vi.spyOn(URL, 'createObjectURL');
  vi.spyOn(HTMLAnchorElement.prototype, 'click').mockImplementation(function (this: HTMLAnchorElement) {
    links.push(this.href);
    saved.push([this.download, (makeAddress.mock.lastCall![0] as Blob).text()]);
  });
  const bytes = new ByteArray();
  bytes.writeUTFBytes('bytes');
  const file = new FileReference();
  const log = hear(file);
  file.save('héro');
  file.save(bytes, 'other.txt');
  expect(log).toEqual(['open', 'complete', 'open', 'complete']);
  new FileReference().save(new XML('<a/>'), 'a.xml');
  expect(await Promise.all(saved.map(async ([name, content]) => [name, await content]))).toEqual([
    ['saved_file', 'héro'],
    ['saved_file', 'bytes'],
    ['a.xml', '<a/>'],
  ]);
  expect(document.querySelector('a[download]')).toBe(null);
  const release = vi.spyOn(URL, 'revokeObjectURL');
  vi.advanceTimersByTime(60_000);
  expect(release.mock.calls.flat()).toEqual(links);
  for (const data of [null, 5]) expect(() => file.save(data)).toThrow('invalid data');
  makeAddress.mockImplementation(() => {
    throw new DOMException();
  });
  log.length = 0;
  file.save('x');
  expect(log).toEqual(['open', 'ioError']);
});
