/*
 * Builds the text of a group specifier out of options, each a run of hex digits that starts with
 * its own length. Setters and methods encode an option at once and keep it in a private field,
 * where an empty text means that the option is absent. Reading the specifier then only joins these
 * fields in a fixed order, so calls may come in any order before that. The static encoders make
 * the same options for use outside of an instance.
 */
import { as3, type Accessor } from '../../kernel/class';
import { defineConstants } from '../../kernel/constants';
import { ArgumentError, Error, RangeError } from '../../kernel/errors';
import { api, native, version } from '../../kernel/metaTags';
import { as } from '../../kernel/types';
import { hex, inet_ptohex4, inet_ptohex6 } from './addresses';
import { sha256 } from './sha256';

export const IPVersion = defineConstants(
  'flash.net::IPVersion',
  { IPV4: 'IPv4', IPV6: 'IPv6' },
  { final: true, tags: [version('air2.0')] },
);

/** The numbers of the options in a specifier. */
const PUBLISH_PASSWORD_DIGEST = 5;
const POSTING_PASSWORD_DIGEST = 7;
const MULTICAST_ADDRESS = 10;
const BOOTSTRAP_PEER = 11;
const TAG = 14;
const UNIQUE = 15;
const PUBLISH_PASSWORD = 21;
const POSTING_PASSWORD = 23;
const SPECIFIER_VERSION = 127;
/** Options that are there or not: accessor, field, number. */
const flags = [
  ['routingEnabled', 'm_routing', 1],
  ['multicastEnabled', 'm_multicast', 2],
  ['objectReplicationEnabled', 'm_objectReplication', 3],
  ['postingEnabled', 'm_posting', 4],
  ['serverChannelEnabled', 'm_openServerChannel', 12],
  ['peerToPeerDisabled', 'm_disablePeerToPeer', 13],
  ['ipMulticastMemberUpdatesEnabled', 'm_ipMulticastMemberUpdates', 16],
] as const;

const MAX_VERSION = 2;
const UNIQUE_BYTES = 32;

const encode = (text: string): Uint8Array => new TextEncoder().encode(text);

/** A number in hex digits, seven bits to a byte. All bytes but the last have the highest bit set. */
function vlu(value: uint): string {
  // The lowest seven bits come last and go without the mark, so 0 still gives one byte, "00". 300
  // is 2 * 128 + 44 and gives the bytes 130 and 44, "822c".
  const bytes = [value & 127];
  for (let rest = value >>> 7; rest; rest >>>= 7) bytes.unshift((rest & 127) | 128);
  return hex(bytes);
}

/** Length, number and value of an option. */
function toOption(code: uint, value: string): string {
  // The length counts the bytes of number and value but not itself, and two digits make a byte.
  // Option 14 with the text "ab" is "0e6162", three bytes, and so becomes "030e6162".
  const option = vlu(code) + value;
  return vlu(option.length / 2) + option;
}

const textOption = (code: uint, text: string): string => toOption(code, hex(encode(text)));

/**
 * The salt goes before the password, and null counts as no salt. The digest has 32 bytes, so with
 * its number the option is 33 long and starts with "21".
 */
function passwordDigest(code: uint, password: string, salt: string | null): string {
  return toOption(code, hex(sha256(encode((salt ?? '') + password))));
}

/** The text that names a group of players and tells what its members may do. */
export class GroupSpecifier {
  static {
    as3(this, 'flash.net::GroupSpecifier', { meta: [native('GroupspecObject', 'GroupspecClass'), api('667')] });
    // One pair of accessors for each row of flags, made on the prototype. The option's own text is
    // the state: switching on number 1 stores "0101", and switching it off stores "", which the
    // getter reads as false.
    for (const [name, field, code] of flags)
      Object.defineProperty(this.prototype, name, {
        get(this: GroupSpecifier) {
          return this[field] !== '';
        },
        set(this: GroupSpecifier, value: unknown) {
          this[field] = value ? toOption(code, '') : '';
        },
      });
  }

  /**
   * With `declare` these are types alone. Real fields would be set on each instance and hide the
   * accessors of the prototype.
   */
  declare routingEnabled: Accessor<boolean>;
  declare multicastEnabled: Accessor<boolean>;
  declare objectReplicationEnabled: Accessor<boolean>;
  declare postingEnabled: Accessor<boolean>;
  declare peerToPeerDisabled: Accessor<boolean>;
  declare ipMulticastMemberUpdatesEnabled: Accessor<boolean>;
  declare serverChannelEnabled: Accessor<boolean>;

  /**
   * Each field holds finished hex digits, ready to be joined. Those for peers and multicast
   * addresses may hold several options in a row.
   */
  private m_routing = '';
  private m_multicast = '';
  private m_objectReplication = '';
  private m_posting = '';
  private m_publishAuthHash = '';
  private m_postingAuthHash = '';
  private m_ipMulticastAddresses = '';
  private m_bootstrapPeers = '';
  private m_openServerChannel = '';
  private m_disablePeerToPeer = '';
  private readonly m_tag: string;
  private m_unique = '';
  private m_publishAuth = '';
  private m_postingAuth = '';
  private m_ipMulticastMemberUpdates = '';
  private m_minGroupspecVersion: int = MAX_VERSION;

  constructor(name: string) {
    const text = as(name, String);
    if (!text) throw new ArgumentError('Name can not be empty');
    // The name can't be changed later, so every specifier has this option.
    this.m_tag = textOption(TAG, text);
  }

  static get maxSupportedGroupspecVersion(): int {
    return MAX_VERSION;
  }

  static encodePostingAuthorization(password: string): string {
    return textOption(POSTING_PASSWORD, password);
  }

  static encodePublishAuthorization(password: string): string {
    return textOption(PUBLISH_PASSWORD, password);
  }

  static encodeIPMulticastAddressSpec(address: string, port: any = null, source: string | null = null): string {
    // An IPv6 address may end in the four numbers of an IPv4 one.
    const convert = /^[^:]*\d\.\d/.test(address) ? inet_ptohex4 : inet_ptohex6;
    // The address alone picks the converter, so a source has to be of the same IP version. It has
    // no port of its own and gets 0, which the converters take as given, unlike null.
    return toOption(MULTICAST_ADDRESS, convert(address, port) + (source ? convert(source, 0) : ''));
  }

  static encodeBootstrapPeerIDSpec(peerID: string): string {
    return textOption(BOOTSTRAP_PEER, peerID);
  }

  get minGroupspecVersion(): int {
    return this.m_minGroupspecVersion;
  }
  set minGroupspecVersion(value: int) {
    // Fractions are cut before the check: 2.9 counts as 2, but 0.5 becomes 0 and throws.
    const number = value | 0;
    if (number < 1 || number > MAX_VERSION) Error.throwError(RangeError, 2006);
    this.m_minGroupspecVersion = number;
  }

  /** Makes it a group that nobody else can have named by chance. */
  makeUnique(): void {
    // Another call draws new bytes in place of the old, and the specifier then names another
    // group.
    this.m_unique = toOption(UNIQUE, hex(crypto.getRandomValues(new Uint8Array(UNIQUE_BYTES))));
  }

  /**
   * Sets the password and its digest together, so that they can't disagree. Null or an empty text
   * removes both. The salt goes into the digest alone.
   */
  setPublishPassword(password: string | null = null, salt: string | null = null): void {
    const text = as(password, String);
    this.m_publishAuth = text ? GroupSpecifier.encodePublishAuthorization(text) : '';
    this.m_publishAuthHash = text ? passwordDigest(PUBLISH_PASSWORD_DIGEST, text, salt) : '';
  }

  setPostingPassword(password: string | null = null, salt: string | null = null): void {
    const text = as(password, String);
    this.m_postingAuth = text ? GroupSpecifier.encodePostingAuthorization(text) : '';
    this.m_postingAuthHash = text ? passwordDigest(POSTING_PASSWORD_DIGEST, text, salt) : '';
  }

  /**
   * Adds to the peers that are there, even if the same one comes twice. No separator is needed, as
   * each option tells its length.
   */
  addBootstrapPeer(peerID: string): void {
    this.m_bootstrapPeers += GroupSpecifier.encodeBootstrapPeerIDSpec(peerID);
  }

  addIPMulticastAddress(address: string, port: any = null, source: string | null = null): void {
    this.m_ipMulticastAddresses += GroupSpecifier.encodeIPMulticastAddressSpec(address, port, source);
  }

  toString(): string {
    return this.groupspecWithAuthorizations();
  }

  /** Tells who may enter, but not the passwords. */
  groupspecWithoutAuthorizations(): string {
    // Version 1 is expressed by leaving its option out. The initial 2 makes the text start with
    // "G:027f02".
    const { minGroupspecVersion: minimum } = this;
    // The order is part of the result. "00" reads as a length of zero and parts the options of the
    // group from the addresses and peers, which therefore have to stay behind it.
    return [
      'G:',
      minimum > 1 ? toOption(SPECIFIER_VERSION, vlu(minimum)) : '',
      this.m_routing,
      this.m_multicast,
      this.m_objectReplication,
      this.m_posting,
      this.m_publishAuthHash,
      this.m_postingAuthHash,
      this.m_openServerChannel,
      this.m_disablePeerToPeer,
      this.m_tag,
      this.m_unique,
      this.m_ipMulticastMemberUpdates,
      '00',
      this.m_ipMulticastAddresses,
      this.m_bootstrapPeers,
    ].join('');
  }

  /**
   * The passwords go at the very end as the hex digits of their text. This is also what toString
   * gives, so turning a specifier into text includes them.
   */
  groupspecWithAuthorizations(): string {
    return this.groupspecWithoutAuthorizations() + this.authorizations();
  }

  authorizations(): string {
    return this.m_publishAuth + this.m_postingAuth;
  }
}
