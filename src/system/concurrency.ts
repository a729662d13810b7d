/** With one thread there is nothing to wait for. */
import { defineRecord } from '../kernel/defineRecord';
import { defineSurface, surface } from '../kernel/surface';

/**
 * Takes its methods and the static `isSupported` from the surface's declarations, with no bodies
 * written here.
 */
export const Mutex = defineSurface('flash.concurrent::Mutex', Object, {
  methods: { lock: ['void'], tryLock: ['Boolean'], unlock: ['void'] },
  static: { accessors: { isSupported: 'readonly Boolean' } },
});

/**
 * Built in two layers: the surface brings the methods, and the record adds `mutex`, which is
 * read-only.
 */
export const Condition = defineRecord(
  'flash.concurrent::Condition',
  surface(Object, {
    methods: { notify: ['void'], notifyAll: ['void'], wait: ['Boolean', 'Number?'] },
    static: { accessors: { isSupported: 'readonly Boolean' } },
  }),
  [['mutex', 'flash.concurrent::Mutex']],
  { readonly: true },
);
