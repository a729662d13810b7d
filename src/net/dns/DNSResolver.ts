/*
 * Turns a lookup into a call of the doLookup hook, once its arguments have been checked. The class
 * of the record picks the protocol number, and for PTRRecord the address is first rewritten by
 * getPtrHost.
 */
import { EventDispatcher } from '../../events/EventDispatcher';
import { as3, type Class } from '../../kernel/class';
import { ArgumentError, Error } from '../../kernel/errors';
import { surface } from '../../kernel/surface';
import { as } from '../../kernel/types';
import { getPtrHost } from './getPtrHost';
import { AAAARecord, ARecord, MXRecord, PTRRecord, SRVRecord } from './records';

/** The types of records by their numbers in the protocol. */
const codes = new Map<Class, int>([
  [ARecord, 1],
  [AAAARecord, 28],
  [MXRecord, 15],
  [PTRRecord, 12],
  [SRVRecord, 33],
]);

/** Asks name servers, which a page can't. */
export class DNSResolver extends surface(EventDispatcher, {
  hooks: { doLookup: ['void', 'String', 'String', 'int'] },
  static: { empty: { isSupported: 'readonly Boolean' } },
}) {
  static {
    as3(this, 'flash.net.dns::DNSResolver');
  }

  constructor() {
    super();
  }

  lookup(host: string, recordType: Class): void {
    const name = as(host, String);
    if (name === null) Error.throwError(ArgumentError, 2007, 'host');
    // Null has thrown error 2007 by now, so this one is for the empty text and gives 2004.
    if (!name) Error.throwError(ArgumentError, 2004, 'host');
    const code = codes.get(recordType);
    if (code === undefined) Error.throwError(ArgumentError, 2004, 'recordType');
    const query = recordType === PTRRecord ? getPtrHost(name) : name;
    if (query === null) Error.throwError(ArgumentError, 2004, 'host');
    this.doLookup(name, query, code);
  }
}
