import { inputMethods } from '../../core/utils/dataMethods';
import { IDataInput } from '../../core/utils/IDataInput';
import { EventDispatcher } from '../../events/EventDispatcher';
import { api, native, sends } from '../../kernel/metaTags';
import { defineSurface } from '../../kernel/surface';

/** What a promise of a picture or a video is read from. */
export const promiseEvents = [
  sends('complete', 'Event'),
  sends('progress', 'ProgressEvent'),
  sends('ioError', 'IOErrorEvent'),
  sends('close', 'Event'),
];

export const InputMediaStream = defineSurface(
  'flash.media::InputMediaStream',
  EventDispatcher,
  {
    empty: { bytesAvailable: 'readonly uint', endian: 'String', objectEncoding: 'uint' },
    missing: { ...inputMethods, readObject: ['*'], open: ['*'], close: ['*'] },
  },
  {
    implements: [IDataInput],
    meta: [api('671'), native('InputMediaStreamObject', 'InputMediaStreamClass'), ...promiseEvents],
  },
);
