import { VectorStorageVolume, type Vector } from '../../core/vector/vectors';
import { EventDispatcher } from '../../events/EventDispatcher';
import { as3 } from '../../kernel/class';
import { defineRecord } from '../../kernel/defineRecord';
import { native, sends, version } from '../../kernel/metaTags';

/** A disk or card. */
export const StorageVolume = defineRecord(
  'flash.filesystem::StorageVolume',
  Object,
  [
    ['rootDirectory', 'flash.filesystem::File', undefined, '_rootDir'],
    ['name', 'String'],
    ['isWritable', 'Boolean'],
    ['isRemovable', 'Boolean'],
    ['fileSystemType', 'String'],
    ['drive', 'String'],
  ],
  { readonly: true, meta: [version('air2.0')] },
);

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
    return new StorageVolumeInfo();
  }

  /** A page sees none. */
  getStorageVolumes(): Vector {
    return new VectorStorageVolume();
  }
}
