/*
 * Names the file modes and declares a stream that implements both data interfaces. Its reading and
 * writing methods come from the same tables as those of the pipes in NativeProcess, but are listed
 * here as methods and not as missing, so programs may call them without meeting an error. The
 * events are declared for listeners, and nothing here dispatches them.
 */
import { inputMethods, outputMethods } from '../../core/utils/dataMethods';
import { IDataInput } from '../../core/utils/IDataInput';
import { IDataOutput } from '../../core/utils/IDataOutput';
import { EventDispatcher } from '../../events/EventDispatcher';
import { defineConstants } from '../../kernel/constants';
import { api, native, sends } from '../../kernel/metaTags';
import { defineSurface } from '../../kernel/surface';

export const FileMode = defineConstants(
  'flash.filesystem::FileMode',
  { READ: 'read', WRITE: 'write', UPDATE: 'update', APPEND: 'append' },
  { tags: [api('661')] },
);

/** Opens every file, reads nothing from it and writes nothing to it. */
export const FileStream = defineSurface(
  'flash.filesystem::FileStream',
  EventDispatcher,
  {
    methods: {
      open: ['void', 'flash.filesystem::File', 'String'],
      openAsync: ['void', 'flash.filesystem::File', 'String'],
      truncate: ['void'],
      close: ['void'],
      ...inputMethods,
      ...outputMethods,
    },
    accessors: {
      position: 'Number',
      readAhead: 'Number',
      bytesAvailable: 'readonly uint',
      endian: 'String',
      objectEncoding: 'uint',
    },
  },
  {
    implements: [IDataInput, IDataOutput],
    meta: [
      api('661'),
      native('FileStreamObject', 'FileStreamClass', { construct: 'check' }),
      sends('complete', 'Event'),
      sends('outputProgress', 'OutputProgressEvent'),
      sends('progress', 'ProgressEvent'),
      sends('ioError', 'IOErrorEvent'),
      sends('close', 'Event'),
    ],
  },
);
/**
 * defineSurface gives a value, so the type of an instance needs a declaration of its own under the
 * same name.
 */
export type FileStream = InstanceType<typeof FileStream>;
