/*
 * Declares the class of peer groups with the names and types that go with it, mostly as tables for
 * the helpers of the kernel. The methods for ranges of objects do one thing, which is to check
 * their bounds, and onStatus turns news into a netStatus event for the group's listeners. The
 * figures of NetGroupInfo and the sets of constants stand on their own.
 */
import { EventDispatcher } from '../../events/EventDispatcher';
import { NetStatusEvent } from '../../events/loading/NetStatusEvent';
import { as3, hidden } from '../../kernel/class';
import { defineConstants } from '../../kernel/constants';
import { Error, RangeError } from '../../kernel/errors';
import { api, native, sends, version } from '../../kernel/metaTags';
import { surface } from '../../kernel/surface';
import { strict } from '../../kernel/types';
import { defineStatistics } from '../defineStatistics';
import { NetConnection } from '../NetConnection';

/**
 * The four sets of constants below share these options.
 */
const since = { final: true, tags: [version('10.1')] };

/** The last number of an object that a group can share. */
const MAX_INDEX = 2 ** 53 - 2;

/**
 * The methods for ranges have the same signature: nothing is returned, and two numbers are taken.
 */
const range = ['void', 'Number', 'Number'] as const;
/**
 * Used twice: its entries declare the methods in the surface, and its keys tell the static block
 * which of them get checkRange. A name added here gets both.
 */
const ranges = { addHaveObjects: range, removeHaveObjects: range, addWantObjects: range, removeWantObjects: range };

/**
 * Both bounds have to lie between 0 and MAX_INDEX, the ends included: 2 ** 53 - 2 passes, while 2
 * ** 53 - 1 or -1 throws error 2006.
 */
function checkRange(startIndex: number, endIndex: number): void {
  // Both values are converted before either is compared, the end first. An object's valueOf is
  // thus called once for each, in that order.
  const end = Number(endIndex);
  const start = Number(startIndex);
  if (start < 0 || start > MAX_INDEX || end < 0 || end > MAX_INDEX) Error.throwError(RangeError, 2006);
}

/** Players that talk to each other without a server. A page can't find any. */
export class NetGroup extends surface(EventDispatcher, {
  methods: {
    close: ['void'],
    ...ranges,
    writeRequestedObject: ['void', 'int', 'Object'],
    denyRequestedObject: ['void', 'int'],
    convertPeerIDToGroupAddress: ['String', 'String'],
  },
  empty: {
    post: ['String', 'Object'],
    sendToNearest: ['String', 'Object', 'String'],
    sendToNeighbor: ['String', 'Object', 'String'],
    sendToAllNeighbors: ['String', 'Object'],
    addNeighbor: ['Boolean', 'String'],
    addMemberHint: ['Boolean', 'String'],
    replicationStrategy: 'String',
    estimatedMemberCount: 'readonly Number',
    neighborCount: 'readonly Number',
    receiveMode: 'String',
  },
  accessors: {
    info: 'readonly flash.net::NetGroupInfo',
    localCoverageFrom: 'readonly String',
    localCoverageTo: 'readonly String',
  },
  hidden: ['onStatus'],
}) {
  static {
    as3(this, 'flash.net::NetGroup', {
      meta: [native('NetGroupObject', 'NetGroupClass'), version('10.1'), sends('netStatus', 'NetStatusEvent')],
    });
    // Puts the check on the prototype under each name of ranges, so that one function serves as
    // the body of them all.
    for (const name of Object.keys(ranges)) hidden(this.prototype, name, checkRange);
  }

  constructor(connection: NetConnection | null, groupspec: string) {
    // The result isn't kept, so the call matters only for its check of the type. It comes before
    // super, and a connection that fails it leaves no half-made group.
    strict(connection, NetConnection);
    super();
  }

  /** @internal Where news of the group would come in. */
  onStatus(info: any): void {
    // The event neither bubbles nor can be cancelled, and it carries the info as it came in.
    this.dispatchEvent(new NetStatusEvent(NetStatusEvent.NET_STATUS, false, false, info));
  }
}

/**
 * No figure has a default, so the constructor needs all eight, in this order. The text has the
 * same order and the plain names, as neither is given separately: it starts with
 * "postingSendDataBytesPerSecond=1" if the first value is 1.
 */
export const NetGroupInfo = defineStatistics('flash.net::NetGroupInfo', [
  ['postingSendDataBytesPerSecond', 'Number'],
  ['postingSendControlBytesPerSecond', 'Number'],
  ['postingReceiveDataBytesPerSecond', 'Number'],
  ['postingReceiveControlBytesPerSecond', 'Number'],
  ['routingSendBytesPerSecond', 'Number'],
  ['routingReceiveBytesPerSecond', 'Number'],
  ['objectReplicationSendBytesPerSecond', 'Number'],
  ['objectReplicationReceiveBytesPerSecond', 'Number'],
]);

export const NetGroupReceiveMode = defineConstants(
  'flash.net::NetGroupReceiveMode',
  { EXACT: 'exact', NEAREST: 'nearest' },
  since,
);

export const NetGroupReplicationStrategy = defineConstants(
  'flash.net::NetGroupReplicationStrategy',
  { RAREST_FIRST: 'rarestFirst', LOWEST_FIRST: 'lowestFirst' },
  since,
);

export const NetGroupSendMode = defineConstants(
  'flash.net::NetGroupSendMode',
  { NEXT_INCREASING: 'nextIncreasing', NEXT_DECREASING: 'nextDecreasing' },
  since,
);

export const NetGroupSendResult = defineConstants(
  'flash.net::NetGroupSendResult',
  { ERROR: 'error', NO_ROUTE: 'no route', SENT: 'sent' },
  since,
);

/** Would tell of the streams that are made. */
export class NetMonitor extends surface(EventDispatcher, {
  methods: { listStreams: ['__AS3__.vec::Vector$flash_DOT_net_DOT_NetStream'] },
}) {
  static {
    as3(this, 'flash.net::NetMonitor', {
      meta: [native('NetMonitorObject', 'NetMonitorClass'), api('672'), sends('netStreamCreate', 'NetMonitorEvent')],
    });
  }
}
