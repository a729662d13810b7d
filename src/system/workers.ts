/** Everything runs on the page's one thread. */
import { EventDispatcher } from '../events/EventDispatcher';
import { hidden } from '../kernel/class';
import { api, native, tag } from '../kernel/metaTags';
import { defineSurface } from '../kernel/surface';

/** Listeners of other threads would be kept elsewhere, so here they are not kept at all. */
const listening = {
  addEventListener: ['void', 'String', 'Function', 'Boolean?', 'int?', 'Boolean?'],
  removeEventListener: ['void', 'String', 'Function', 'Boolean?'],
} as const;

/**
 * Classes are named by strings, so Worker can mention MessageChannel, which is defined further
 * down and is itself made with the same helper. Spreading listening replaces the two inherited
 * methods with ones that keep nothing; hasEventListener stays inherited and thus answers false.
 * current is null, so a program must not count on finding a worker there.
 */
export const Worker = defineSurface(
  'flash.system::Worker',
  EventDispatcher,
  {
    methods: {
      createMessageChannel: ['flash.system::MessageChannel', 'flash.system::Worker'],
      start: ['void'],
      setSharedProperty: ['void', 'String', '*'],
      getSharedProperty: ['*', 'String'],
      ...listening,
      terminate: ['Boolean'],
    },
    accessors: { isPrimordial: 'readonly Boolean', state: 'readonly String' },
    static: { accessors: { isSupported: 'readonly Boolean', current: 'readonly flash.system::Worker' } },
  },
  {
    final: true,
    meta: [
      native('WorkerObject', 'WorkerClass', { construct: 'native' }),
      api('682'),
      tag('Event', { name: 'workerState', type: 'flash.events.Event' }),
    ],
  },
);

/**
 * Extends Object, not EventDispatcher, and so needs no listening. isSupported is false, which
 * tells a program that asks first not to go on.
 */
export const WorkerDomain = defineSurface(
  'flash.system::WorkerDomain',
  Object,
  {
    methods: {
      createWorker: ['flash.system::Worker', 'flash.utils::ByteArray', 'Boolean?'],
      listWorkers: ['__AS3__.vec::Vector$flash_DOT_system_DOT_Worker'],
    },
    static: { accessors: { isSupported: 'readonly Boolean', current: 'readonly flash.system::WorkerDomain' } },
  },
  { final: true, meta: [native('WorkerDomainObject', 'WorkerDomainClass', { construct: 'native' }), api('680')] },
);

export const MessageChannel = defineSurface('flash.system::MessageChannel', EventDispatcher, {
  methods: {
    send: ['void', '*', 'int?'],
    receive: ['*', 'Boolean?'],
    ...listening,
    close: ['void'],
    toString: ['String'],
  },
  accessors: { messageAvailable: 'readonly Boolean', state: 'readonly String' },
});
// Declared as a mere signature, a String method has no text to give, as stringsDigest of
// ApplicationInstaller shows with its null. This puts a real answer in its place, so it has to run
// after the class is defined.
hidden(MessageChannel.prototype, 'toString', () => '[object MessageChannel]');
