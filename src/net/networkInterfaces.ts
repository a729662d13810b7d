/*
 * Describes network interfaces and their addresses as records, and passes on the news that the
 * network has changed. NetworkInfo listens to the native application from its construction on and
 * dispatches what it hears to its own listeners. The instance is reached through networkInfo,
 * which first demands an application.
 */
import type { EventDispatcher as Dispatcher } from '../events/EventDispatcher';
import { Event } from '../events/Event';
import { EventDispatcher } from '../events/EventDispatcher';
import { as3, closure, definitionOf } from '../kernel/class';
import { defineRecord } from '../kernel/defineRecord';
import { native, sends, version } from '../kernel/metaTags';
import { surface } from '../kernel/surface';
import { strict } from '../kernel/types';
import { requireApplication } from '../system/requireApplication';
import { IPVersion } from './groups/GroupSpecifier';

/**
 * Both records share these options.
 */
const record = { takes: false, meta: [version('air2.0')] } as const;

/**
 * A prefix length of -1 marks one that isn't set, which 0 could not do, being a length itself. The
 * version defaults to "IPv4", read from IPVersion while this module loads.
 */
export const InterfaceAddress = defineRecord(
  'flash.net::InterfaceAddress',
  Object,
  [
    ['address', 'String', ''],
    ['broadcast', 'String', ''],
    ['prefixLength', 'int', -1],
    ['ipVersion', 'String', IPVersion.IPV4],
  ],
  record,
);

/**
 * Types are given as text, which lets the record name itself for its parent and its subinterfaces
 * before the class exists.
 */
export const NetworkInterface = defineRecord(
  'flash.net::NetworkInterface',
  Object,
  [
    ['name', 'String', ''],
    ['displayName', 'String', ''],
    ['addresses', '__AS3__.vec::Vector$flash_DOT_net_DOT_InterfaceAddress'],
    ['mtu', 'int', -1],
    ['hardwareAddress', 'String', ''],
    ['parent', 'flash.net::NetworkInterface'],
    ['subInterfaces', '__AS3__.vec::Vector$flash_DOT_net_DOT_NetworkInterface'],
    ['active', 'Boolean'],
  ],
  record,
);

/** The ways by which a device reaches the network. Pages are not told of them. */
export class NetworkInfo extends surface(EventDispatcher, {
  missing: { findInterfaces: ['__AS3__.vec::Vector$flash_DOT_net_DOT_NetworkInterface'] },
  hidden: ['onNetworkChange'],
  static: { hooks: { getInstance: ['flash.net::NetworkInfo'] } },
}) {
  static {
    as3(this, 'flash.net::NetworkInfo', {
      meta: [
        native('NetworkInfoObject', 'NetworkInfoClass', { construct: 'native' }),
        version('air2.0'),
        sends('networkChange', 'Event'),
      ],
    });
  }

  constructor() {
    super();
    // The application is looked up by name when an instance is made, so its class has to be
    // defined by then, or the constructor throws. The closure ties onNetworkChange to this
    // instance, as the dispatcher calls it without one.
    definitionOf<{ nativeApplication: Dispatcher }>(
      'flash.desktop::NativeApplication',
    )!.nativeApplication.addEventListener(Event.NETWORK_CHANGE, closure(this, 'onNetworkChange'));
  }

  static get isSupported(): boolean {
    return false;
  }

  static get networkInfo(): NetworkInfo {
    // Comes first, so that no instance is made and no listener added if it throws.
    requireApplication();
    return NetworkInfo.getInstance();
  }

  /** @internal */
  onNetworkChange(event: Event): void {
    // The event that came in is itself handed to dispatchEvent, after a check of its type, and no
    // new one is built here.
    this.dispatchEvent(strict(event, Event)!);
  }
}
