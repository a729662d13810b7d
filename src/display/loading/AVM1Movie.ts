import { IllegalOperationError } from '../../core/errors/IllegalOperationError';
import { ObjectEncoding } from '../../core/utils/amf/ObjectEncoding';
import { ByteArray } from '../../core/utils/ByteArray';
import { as3, closure, type Fn } from '../../kernel/class';
import { Error } from '../../kernel/errors';
import { DisplayObject } from '../DisplayObject';

/**
 * Stands for a movie of the older script generation. Nothing here runs such movies: a host that does overrides
 * `__interopAvailable`, `__setCallAS3` and `__callAS2`, and the two generations can call each other.
 */
export class AVM1Movie extends DisplayObject {
  static {
    as3(this, 'flash.display::AVM1Movie', { fields: { callbackTable: null } });
  }

  /** What the movie may call, by name. */
  declare callbackTable: Record<string, Fn> | null;

  constructor() {
    super();
    this.callbackTable = Object.create(null) as Record<string, Fn>;
    this.__setCallAS3(closure(this, '__callAS3'));
  }

  call(functionName: string, ...args: unknown[]): unknown {
    if (!this.__interopAvailable) Error.throwError(IllegalOperationError, 2014);
    const data = new ByteArray();
    data.objectEncoding = ObjectEncoding.AMF0;
    data.writeObject(args);
    this.__callAS2(functionName, data);
    data.position = 0;
    return data.length > 0 ? data.readObject() : null;
  }

  addCallback(functionName: string, closure: Fn): void {
    if (!this.__interopAvailable) Error.throwError(IllegalOperationError, 2014);
    this.callbackTable![functionName] = closure;
  }

  /** @internal */
  get __interopAvailable(): boolean {
    return false;
  }

  /** @internal Receives the way into this side. */
  __setCallAS3(entry: Fn): void {}

  /** @internal Calls a function of the movie. `data` holds the arguments as a list, and then the result. */
  __callAS2(name: string, data: ByteArray): void {}

  /** @internal The same in the other direction. */
  __callAS3(name: string, data: ByteArray): void {
    const callback = this.callbackTable![name] ?? Error.throwError(Error, 2133, name);
    data.position = 0;
    const result: unknown = callback(...(data.readObject() as unknown[]));
    data.clear();
    data.writeObject(result);
  }

  override toString(): string {
    return '[object AVM1Movie]';
  }
}
