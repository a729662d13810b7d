/*
 * Checks path normalising, the way between two paths, the translation between addresses and native
 * paths, the bounds of the application's folders, and streams and volumes without contents. The
 * first two tables call the path functions directly, with the separator as a parameter, so both
 * styles of path are covered in one run. The later tests go through File and FileStream.
 */
import { expect, test } from 'vitest';
import { IDataInput } from '../../core/utils/IDataInput';
import { is } from '../../kernel/types';
import { File } from './File';
import { FileStream } from './FileStream';
import { normalizePath, relativePath, type Separator } from './paths';
import { StorageVolume, StorageVolumeInfo } from './StorageVolume';

/**
 * Three climbs, then one step. From /a/b, clamping sets the floor at two steps, so the climbs do
 * nothing and the result is /a/b/x. Unclamped, two climbs empty the list, the third is ignored,
 * and /x is left.
 */
const up = ['..', '..', '..', 'x'];
// A bare "C:" splits into one step, too few for the drive test, and gets its backslash only at the
// end of normalizePath.
test.each<[path: string, result: string, further?: string[], clamp?: boolean, separator?: Separator]>([
  ['/a/b/../c/./d', '/a/c/d'],
  ['', '/'],
  ['a//b/', '/a/b'],
  ['/a/b', '/a/b/x', up, true],
  ['/a/b', '/x', up, false],
  ['C:\\a\\..\\..', 'C:\\', [], false, '\\'],
  ['C:', 'C:\\', [], false, '\\'],
  ['', '\\', [], false, '\\'],
  ['C:/x/y', 'C:\\x\\y', [], false, '\\'],
  ['a/b', '\\a\\b', [], false, '\\'],
  ['\\\\server\\share\\x\\..\\y', '\\\\server\\share\\y', [], false, '\\'],
  ['\\\\server', '\\\\server\\', [], false, '\\'],
  ['C:\\app', 'C:\\app\\x', ['..\\..\\x'], true, '\\'],
])('%s is the path %s', (path, result, further = [], clamp = false, separator = '/') =>
  expect(normalizePath(path, further, clamp, separator)).toBe(result),
);

// Each row holds two answers, first without climbing and then with it. An empty string means the
// same path, null that there is no way. Between /mnt/u and /mnt/v/x only two steps agree ("" and
// "mnt"), fewer than the three a volume needs.
test.each<[from: string, to: string, down: string | null, climbing: string | null, separator?: Separator]>([
  ['/a/b', '/a/b/c/d', 'c/d', 'c/d'],
  ['/a/b', '/a/b', '', ''],
  ['/', '/a', 'a', 'a'],
  ['/a/b', '/a/x', null, '../x'],
  ['/a/b/c', '/a', null, '../..'],
  ['/home/a', '/etc/x', null, '../../etc/x'],
  ['/mnt/u', '/mnt/v/x', null, null],
  ['\\\\s\\x\\a', '\\\\s\\y\\b', null, '../../y/b', '\\'],
  ['\\\\s\\x', '\\\\t\\x', null, null, '\\'],
])('from %s to %s', (from, to, down, climbing, separator = '/') =>
  expect([relativePath(from, to, false, separator), relativePath(from, to, true, separator)]).toEqual([down, climbing]),
);

// An escaped slash turns into a real separator, so it doesn't come back escaped. Escaped
// backslashes stay inside one step here and are escaped again in the url.
test.each([
  ['app-storage:/../../x', '/app-storage/x', 'app-storage:/x'],
  ['app:/a%2Fb', '/app/a/b', 'app:/a/b'],
  ['app:/..%5C..%5Cx', '/app/..\\..\\x', 'app:/..%5C..%5Cx'],
  ['APP-STORAGE:/a%20b/c', '/app-storage/a b/c', 'app-storage:/a%20b/c'],
  ['file://localhost/home/%C3%A9?x#y', '/home/é', 'file:///home/%C3%A9'],
])('the address %s', (address, nativePath, url) => {
  const file = new File();
  file.url = address;
  expect(file).toMatchObject({ nativePath, url });
});

test.each(['file://LOCALHOST/x', 'file://server/x', 'file:x', 'ftp://a/x', 'x', ''])('no file is at %j', address => {
  const file = new File('/a');
  expect(() => (file.url = address)).toThrow('One of the parameters is invalid.');
  // A refused address must leave the earlier path in place.
  expect(file.nativePath).toBe('/a');
});

test('no path leads out of the folders of the application', () => {
  const { applicationDirectory: app, applicationStorageDirectory: storage } = File;
  // A path that leads out yields the folder itself, not /app/etc/x.
  expect(app.resolvePath('a/../../../etc/x').nativePath).toBe('/app');
  // /application begins with the letters of /app but lies outside it, so comparing bare prefixes
  // wouldn't do.
  expect(app.resolvePath('/application/x').nativePath).toBe('/app');
  expect([app.resolvePath('a').resolvePath('../b').url, storage.url]).toEqual(['app:/b', 'app-storage:/']);
  expect([app.getRelativePath(storage, true), app.parent, app.resolvePath('a/b').parent!.url]).toEqual([
    null,
    null,
    'app:/a',
  ]);
  expect(new File('/a/b').resolvePath('../../x').nativePath).toBe('/x');
  for (const path of ['x', '/x'])
    expect(() => new File().resolvePath(path)).toThrow(expect.objectContaining({ errorID: 2037 }));
  expect(() => app.getRelativePath(null as never)).toThrow('Parameter ref must be non-null.');
});

test('nothing is read or written', () => {
  const stream = new FileStream();
  stream.open(new File('/a'), 'write');
  stream.writeUTF('hello');
  stream.position = 3;
  // The position set to 3 reads back as 0, and reading gives null or 0 instead of throwing.
  expect([stream.readUTF(), stream.readInt(), stream.position, stream.endian]).toEqual([null, 0, 0, null]);
  expect(is(stream, IDataInput)).toBe(true);
  expect(() => stream.open('/a', 'read')).toThrow('cannot convert /a to flash.filesystem::File');
  expect(StorageVolumeInfo.storageVolumeInfo.getStorageVolumes()).toHaveLength(0);
  // Arguments follow the record's "takes" list, where drive comes last, not the order of its
  // fields. The 1 is read back as true.
  const volume = new StorageVolume(File.applicationDirectory, 'disk', 1, 0, 'ext4', null);
  expect([volume.rootDirectory, volume.isWritable, volume.drive]).toEqual([File.applicationDirectory, true, null]);
});
