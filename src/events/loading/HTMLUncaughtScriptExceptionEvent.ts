/*
 * Reports an exception thrown by a script, with its stack. The constructor only remembers the
 * exception's own array, and the first read of stackTrace copies it and lets go of the original.
 */
import { as3 } from '../../kernel/class';
import { api } from '../../kernel/metaTags';
import { strict } from '../../kernel/types';
import { Event } from '../Event';

/** What a script of an HTML document threw. */
export class HTMLUncaughtScriptExceptionEvent extends Event {
  static {
    as3(this, 'flash.events::HTMLUncaughtScriptExceptionEvent', { meta: [api('661')] });
  }

  static readonly UNCAUGHT_SCRIPT_EXCEPTION: string = 'uncaughtScriptException';

  exceptionValue: any;
  /** The exception's own frames, until somebody reads them: many exceptions are never looked at. */
  private m_stackTraceToCopy: any[] | null = null;
  private m_stackTrace: any[] | null = null;

  constructor(exceptionValue: any) {
    super('uncaughtScriptException', false, true);
    this.exceptionValue = exceptionValue;
    // The optional access covers a script that threw null or undefined.
    this.m_stackTraceToCopy = strict(exceptionValue?.stackTrace, Array);
  }

  get stackTrace(): any[] | null {
    if (this.m_stackTraceToCopy) {
      // The filter keeps every frame and yields a new array, so changes to it don't reach the
      // exception.
      this.m_stackTrace = this.m_stackTraceToCopy.filter(() => true);
      this.m_stackTraceToCopy = null;
    }
    return this.m_stackTrace;
  }
  set stackTrace(value) {
    this.m_stackTrace = strict(value, Array);
    // Without this, the next read would overwrite the assigned value.
    this.m_stackTraceToCopy = null;
  }

  override clone(): Event {
    return new HTMLUncaughtScriptExceptionEvent(this.exceptionValue);
  }
}
