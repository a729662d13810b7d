/*
 * Describes storage volumes as read-only records and offers the object through which content asks
 * for them. A static getter first checks the sandbox type and then builds that object; its list of
 * volumes is empty, so a caller meets a refusal or an empty list.
 */
import { VectorStorageVolume, type Vector } from '../../core/vector/vectors';
import { EventDispatcher } from '../../events/EventDispatcher';
import { as3 } from '../../kernel/class';
import { defineRecord } from '../../kernel/defineRecord';
import { Error } from '../../kernel/errors';
import { native, sends, version } from '../../kernel/metaTags';
import { Security } from '../../system/Security';

/** A disk or card. */
export const StorageVolume = defineRecord(
  'flash.filesystem::StorageVolume',
  Object,
  [
    ['rootDirectory', 'flash.filesystem::File', undefined, '_rootDir'],
    ['name', 'String'],
    ['drive', 'String'],
    ['isWritable', 'Boolean'],
    ['isRemovable', 'Boolean'],
    ['fileSystemType', 'String'],
  ],
  {
    readonly: true,
    takes: ['rootDirectory', 'name', 'isWritable', 'isRemovable', 'fileSystemType', 'drive'],
    meta: [version('air2.0')],
  },
);
export type StorageVolume = InstanceType<typeof StorageVolume>;

export class StorageVolumeInfo extends EventDispatcher {
  static {
    as3(this, 'flash.filesystem::StorageVolumeInfo', {
      final: true,
      meta: [
        version('air2.0'),
        native('StorageVolumeInfoObject', 'StorageVolumeInfoClass', { construct: 'native' }),
        sends('storageVolumeUnmount', 'StorageVolumeChangeEvent'),
        sends('storageVolumeMount', 'StorageVolumeChangeEvent'),
      ],
    });
  }

  static get isSupported(): boolean {
    return true;
  }

  static get storageVolumeInfo(): StorageVolumeInfo {
    // The sandbox is checked at each read of the property, so content of another type gets an
    // error here and never reaches the empty list.
    if (!['application', 'runtime'].includes(Security.sandboxType))
      throw new Error('Only Application content can access the StorageVolumeInfo object.');
    // Nothing is cached: two reads give two objects, and a listener added to one isn't on the
    // other.
    return new StorageVolumeInfo();
  }

  /** A page sees none. */
  getStorageVolumes(): Vector<StorageVolume> {
    return new VectorStorageVolume();
  }
}
