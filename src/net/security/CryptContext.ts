/*
 * Declares the operations of a certificate checker and supplies the parts that can be written
 * here: the downloads and the list of trust settings. Asynchronous requests each get a URLStream,
 * whose complete or error event ends in returnDownloadDataToTransportLayer. Synchronous ones
 * switch URLStream over for a single load and return the bytes directly. The trust settings are
 * worked out from the answers of the session, status and flag methods.
 */
import { ByteArray } from '../../core/utils/ByteArray';
import { Event } from '../../events/Event';
import { EventDispatcher } from '../../events/EventDispatcher';
import { IOErrorEvent } from '../../events/loading/IOErrorEvent';
import { SecurityErrorEvent } from '../../events/loading/SecurityErrorEvent';
import { as3, closure, hidden } from '../../kernel/class';
import { api, native, tag } from '../../kernel/metaTags';
import { surface } from '../../kernel/surface';
import { URLRequest } from '../URLRequest';
import { URLRequestHeader } from '../URLRequestHeader';
import { URLStream } from '../URLStream';
import { SignerTrustSettings } from './constants';

const bytes = 'flash.utils::ByteArray';
/** Would check signatures and certificates. It never has anything checked, so it trusts nobody. */
export class CryptContext extends surface(EventDispatcher, {
  accessors: {
    signerCN: 'readonly String',
    signerDN: 'readonly String',
    signerValidEnd: 'readonly uint',
    verificationTime: 'readonly uint',
  },
  missing: {
    VerifySigASync: ['void', 'String', 'String', 'Boolean'],
    VerifySigSync: ['void', 'String', 'String', 'Boolean'],
    setSignerCert: ['*', 'String'],
    setSignerCertDN: ['*', 'String'],
    addChainBuildingCertBase64: ['void', 'String', 'Boolean'],
    addChainBuildingCertRaw: ['void', bytes, 'Boolean'],
    addTimestampingRootRaw: ['void', bytes],
    addCRLRevEvidenceBase64: ['void', 'String'],
    addCRLRevEvidenceRaw: ['void', bytes],
    verifyTimestamp: ['void', 'String', 'String', 'Boolean'],
  },
  hooks: { returnDownloadDataToTransportLayer: ['void', bytes] },
  methods: {
    HasValidVerifySession: ['Boolean'],
    getDataTBVStatus: ['uint'],
    getIDStatus: ['uint'],
    getOverallStatus: ['uint'],
    useSystemTrustStore: ['void', 'Boolean'],
    getUseSystemTrustStore: ['Boolean'],
    setRevCheckSetting: ['void', 'String'],
    getRevCheckSetting: ['String'],
    setTimestampRevCheckSetting: ['void', 'String'],
    getTimestampRevCheckSetting: ['String'],
    useCodeSigningValidationRules: ['void'],
    getSignerTrustFlags: ['uint'],
    getSignerTrustSettings: ['Array'],
    getSignerExtendedKeyUsages: ['Array'],
    getPublicKey: [bytes, 'String'],
    getSignerIDSummary: ['String', 'uint'],
    getIDSummaryFromSigChain: ['String', 'uint'],
  },
  hidden: [
    'sendDownloadRequestASync',
    'postAndReceiveASync',
    'sendDownloadRequestSync',
    'postAndReceiveSync',
    'onAsyncDownloadComplete',
    'onAsyncDownloadError',
  ],
}) {
  static {
    const called = [tag('cppcall', {})];
    as3(this, 'flash.security::CryptContext', {
      meta: [api('661'), native('CryptContextObject', 'CryptContextClass', { construct: 'native' })],
      memberMeta: {
        sendDownloadRequestASync: called,
        postAndReceiveASync: called,
        sendDownloadRequestSync: called,
        postAndReceiveSync: called,
      },
    });
    // Puts the function with a body on the prototype under the declared name. It reads everything
    // through this, so methods replaced on one instance change that instance's list.
    hidden(this.prototype, 'getSignerTrustSettings', trustSettings);
  }

  /**
   * Only this status lets trustSettings go on to read the flags; the other values give an empty
   * list.
   */
  static readonly STATUS_VALID: uint = 1;
  static readonly STATUS_INVALID: uint = 2;
  /** What is answered of everything. */
  static readonly STATUS_UNKNOWN: uint = 0;
  static readonly STATUS_TROUBLE: uint = 3;
  static readonly REVCHECK_NEVER: uint = 0;
  static readonly REVCHECK_BEST_EFFORT: uint = 1;
  static readonly REVCHECK_REQUIRED_IF_AVAILABLE: uint = 2;
  static readonly REVCHECK_ALWAYSREQUIRED: uint = 3;
  /**
   * The trust flags are single bits, so they can be joined: 1 | 4 = 5 means signing and code
   * signing together. The array in trustSettings depends on these positions.
   */
  static readonly TRUSTFLAG_SIGNING: uint = 1;
  static readonly TRUSTFLAG_PLAYLISTSIGNING: uint = 2;
  static readonly TRUSTFLAG_CODESIGNING: uint = 4;

  constructor() {
    super();
  }

  // --- What a check would fetch --------------------------------------------------------------------------------------

  /** @internal */
  sendDownloadRequestASync(url: string): void {
    this.loadLater(new URLRequest(url));
  }

  /** @internal */
  postAndReceiveASync(url: string, contentType: string, body: ByteArray): void {
    // Only the request differs from a plain download; the events and the handing over of the data
    // are the same.
    this.loadLater(postOf(url, contentType, body));
  }

  /** @internal */
  sendDownloadRequestSync(url: string): ByteArray {
    return loadNow(new URLRequest(url));
  }

  /** @internal */
  postAndReceiveSync(url: string, contentType: string, body: ByteArray): ByteArray {
    return loadNow(postOf(url, contentType, body));
  }

  /**
   * Listeners are added before load, so that no event can come too early for them. Each request
   * has its own stream, which keeps the data of overlapping downloads apart.
   */
  private loadLater(request: URLRequest): void {
    const stream = new URLStream();
    stream.addEventListener(Event.COMPLETE, closure(this, 'onAsyncDownloadComplete'));
    // Either kind of failure must reach the handler, or the hook would never hear that the request
    // has ended.
    for (const type of [IOErrorEvent.IO_ERROR, SecurityErrorEvent.SECURITY_ERROR])
      stream.addEventListener(type, closure(this, 'onAsyncDownloadError'));
    stream.load(request);
  }

  /** @internal */
  onAsyncDownloadComplete(event: Event): void {
    // The stream comes from the event, so no field has to remember which requests are under way.
    this.returnDownloadDataToTransportLayer(readAll(event.target as URLStream));
  }

  /** @internal */
  onAsyncDownloadError(event: Event): void {
    // Null stands for a failed download. An answer without content still gives a ByteArray, of
    // length 0, so the two can be told apart.
    this.returnDownloadDataToTransportLayer(null);
  }
}

/** What the signer is trusted with. */
function trustSettings(this: CryptContext): string[] {
  // The order matters: without a session neither the status nor the flags are asked for.
  if (!this.HasValidVerifySession() || this.getOverallStatus() !== CryptContext.STATUS_VALID) return [];
  const flags = this.getSignerTrustFlags();
  const { SIGNING, PLAYLIST_SIGNING, CODE_SIGNING } = SignerTrustSettings;
  // Entry i belongs to bit 1 << i, so this order must follow the flags 1, 2 and 4. For flags of 5,
  // i = 0 finds 1 and i = 2 finds 4, but i = 1 finds 0; the result is 'signing' and 'codeSigning'.
  return [SIGNING, PLAYLIST_SIGNING, CODE_SIGNING].filter((_, i) => flags & (1 << i));
}

function postOf(url: string, contentType: string, data: ByteArray): URLRequest {
  const requestHeaders = [new URLRequestHeader('Content-Type', contentType)];
  // Object.assign writes by ordinary assignment, so setters on the request run as usual, and it
  // returns that same request.
  return Object.assign(new URLRequest(url), { method: 'POST', data, requestHeaders });
}

/**
 * Copies into a fresh ByteArray, so the caller gets data of its own and never null.
 */
function readAll(stream: URLStream): ByteArray {
  const data = new ByteArray();
  stream.readBytes(data);
  return data;
}

/** What is behind the address, or nothing where it fails. */
function loadNow(request: URLRequest): ByteArray {
  const stream = new URLStream();
  // The flag is static and shared by all streams. It is put back in finally even when load throws,
  // since later streams would otherwise load synchronously too. Restoring the saved value instead
  // of false keeps a surrounding synchronous load intact.
  const { sync } = URLStream;
  URLStream.sync = true;
  try {
    stream.load(request);
  } finally {
    URLStream.sync = sync;
  }
  // Reading right after load relies on the synchronous mode; no event is awaited here.
  return readAll(stream);
}
