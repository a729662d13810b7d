/** Values of a page's scripts as content sees them. Each of the three classes keeps a timer of its own. */
import { Timer } from '../../../events/timers/Timer';
import { TimerEvent } from '../../../events/timers/TimerEvent';
import { as3, closure, hidden, type Class, type Fn } from '../../../kernel/class';
import { Error } from '../../../kernel/errors';
import { tag } from '../../../kernel/metaTags';
import { surface } from '../../../kernel/surface';
import { strict } from '../../../kernel/types';

/** What an engine is given to throw and to tell with, in the order in which it takes them. */
const contract = {
  throwJSError(error: unknown): never {
    throw error;
  },
  throwJSOperationFailed(): never {
    throw new Error('HTMLScript operation failed.');
  },
  throwJSObjectDead(): never {
    throw new Error(Error.getErrorMessage(3210), 3210);
  },
  handleNSSetProperty(): void {},
  /** Pages are brought up to date once for all that happens in a frame. */
  operationComplete(this: { constructor: WrapperClass }): void {
    const cls = this.constructor;
    if (!cls.s_UpdateDirtyDocumentsTimer) {
      const timer = new Timer(1);
      timer.addEventListener(TimerEvent.TIMER, () => {
        timer.stop();
        cls.nativeUpdateDirtyDocuments();
      });
      cls.s_UpdateDirtyDocumentsTimer = timer;
    }
    cls.s_UpdateDirtyDocumentsTimer.start();
  },
};

interface WrapperClass {
  s_UpdateDirtyDocumentsTimer: Timer | null;
  nativeUpdateDirtyDocuments(): void;
}

const functions = ['Function', 'Function', 'Function', 'Function', 'Function'] as const;
const hooks = { nativeInit: ['void', ...functions], nativeEnumProperties: ['void', 'Function'] } as const;
const side = { hooks: { nativeUpdateDirtyDocuments: ['void'] } } as const;
const binding = (name: string, more = {}): ReturnType<typeof tag> =>
  tag('native', {
    instance: `HTMLScriptProxy::${name}Object`,
    methods: 'auto',
    ...more,
    cls: `${name}Class`,
    construct: 'native',
  });

function addContract(cls: Class): void {
  for (const [name, method] of Object.entries(contract)) hidden(cls.prototype as object, name, method);
  hidden(cls, 's_UpdateDirtyDocumentsTimer', null);
}
const begin = (wrapper: object): void => {
  const self = wrapper as Record<string, Fn>;
  self.nativeInit!(...Object.keys(contract).map(name => closure(self, name)));
};

export class __HTMLScriptObject extends surface(Object, { hooks, static: side }) {
  static {
    as3(this, 'flash.html::__HTMLScriptObject', { final: true, dynamic: true, meta: [binding('HTMLScriptObject')] });
    addContract(this);
  }

  constructor() {
    super();
    begin(this);
  }

  getProperty(name: string): any {
    return (this as Record<string, unknown>)[name];
  }
}

/** A base for functions that have methods. `Function` itself is no base here: it compiles code, which pages may forbid. */
class FunctionObject {
  static {
    Object.setPrototypeOf(this.prototype, Function.prototype);
  }

  constructor() {
    return Object.setPrototypeOf(() => {}, new.target.prototype) as this;
  }
}

/** A function of a page. Called directly it does nothing: only `call` and `apply` reach the script. */
export class __HTMLScriptFunction extends surface(FunctionObject as unknown as typeof Function, {
  accessors: { prototype: '*', length: 'readonly int' },
  methods: { call: ['*', '*?', '...'], apply: ['*', '*?', '*?'] },
  hooks: {
    ...hooks,
    nativeGetJSProperty: ['*', 'String'],
    nativeApply: ['*', 'flash.html::__HTMLScriptFunction', '*?', '*?'],
  },
  static: side,
}) {
  static {
    as3(this, 'flash.html::__HTMLScriptFunction', {
      final: true,
      dynamic: true,
      meta: [binding('HTMLScriptFunction', { instancebase: 'HTMLScriptProxy::HTMLScriptFunctionObjectBase' })],
    });
    addContract(this);
    Object.defineProperties(this.prototype, {
      prototype: {
        get(this: __HTMLScriptFunction) {
          return this.nativeGetJSProperty('prototype') as unknown;
        },
        set() {
          throw new Error('You cannot set the prototype of a __HTMLScriptFunction from ActionScript');
        },
      },
      length: {
        get(this: __HTMLScriptFunction) {
          return (this.nativeGetJSProperty('length') as number) | 0;
        },
      },
      call: {
        value(this: __HTMLScriptFunction, receiver?: unknown, ...values: unknown[]): unknown {
          return this.apply(receiver, values);
        },
      },
      apply: {
        value(this: __HTMLScriptFunction, receiver?: unknown, values?: unknown): unknown {
          const apply = strict(this.nativeGetJSProperty('apply') as unknown, __HTMLScriptFunction);
          return this.nativeApply(apply, receiver, values);
        },
      },
    });
  }

  constructor() {
    super();
    // Functions have members of their own by these names.
    for (const name of ['length', 'name']) delete (this as Record<string, unknown>)[name];
    begin(this);
  }
}

/** A list of a page. Its members are declared only: they need the page's engine. */
export class __HTMLScriptArray extends surface(Array, {
  hooks: {
    ...hooks,
    nativeGetJSProperty: ['*', 'String'],
    nativeSetJSProperty: ['void', 'String', '*'],
    nativeCall: ['*', 'flash.html::__HTMLScriptFunction', 'Object', 'Array'],
  },
  missing: {
    getProperty: ['*', 'String'],
    callJS: ['*', 'String', 'Array'],
    callJSV: ['*', 'String', '...'],
    join: ['String', '*?'],
    pop: ['*'],
    push: ['uint', '...'],
    reverse: ['Array'],
    concat: ['Array', '...'],
    shift: ['*'],
    slice: ['Array', '*?', '*?'],
    unshift: ['uint', '...'],
    splice: ['*', '...'],
    sort: ['*', '...'],
    sortOn: ['*', '*', '*?', '...'],
    indexOf: ['int', '*', '*?'],
    lastIndexOf: ['int', '*', '*?'],
    every: ['Boolean', 'Function', '*?'],
    filter: ['Array', 'Function', '*?'],
    forEach: ['void', 'Function', '*?'],
    map: ['Array', 'Function', '*?'],
    some: ['Boolean', 'Function', '*?'],
  },
  static: side,
}) {
  static {
    as3(this, 'flash.html::__HTMLScriptArray', { final: true, dynamic: true, meta: [binding('HTMLScriptArray')] });
    addContract(this);
  }
}
