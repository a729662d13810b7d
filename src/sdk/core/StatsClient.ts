import type { Sdk } from '../Sdk';
import { below } from '../settings';
import { utf8Decode } from './ByteUtils';
import { isObject, parseDocument } from './DocumentStore';
import { isMobile } from '../../kernel/isMobile';
import { LIMIT_MS } from './withLimit';
import { fetchReply, SdkLoader, SdkMethod } from './SdkLoader';

const RING_SIZE = 20;

/** Tells the statistics service how the game is used and how ads go. Replies are not read, and nothing is sent twice. */
export class StatsClient {
  private domain = '';
  private bundle = '';
  private sessionNumber = 0;
  private address = '';
  private locale = '';
  private isStarted = false;
  private isInitialised = false;
  private callNumber = 1;
  private queue: [string, string][] = [];
  private lines: string[] = [];

  constructor(private readonly sdk: Sdk) {}

  /** Finds out where the player is. What happens meanwhile is told afterwards. */
  init(domain: string, bundle: string, sessionNumber: number): void {
    Object.assign(this, { domain, bundle, sessionNumber, isStarted: true, queue: [], lines: [] });
    const url = below(this.sdk.settings.statistics, '/get-country/');
    if (url)
      void fetchReply({ url }, LIMIT_MS).then(reply => this.begin(url, reply && utf8Decode(reply as ArrayBuffer)));
  }

  sendEvent(type: string, creative = ''): void {
    if (!this.isStarted) return;
    if (!this.isInitialised) {
      this.queue.push([type, creative]);
      return;
    }
    this.post('/set/event.php', {
      ip: this.address,
      domain: this.domain,
      game_bundle: this.bundle,
      time: String(Date.now()),
      session_num: String(this.sessionNumber),
      locale: this.locale,
      event_type: type,
      creative_name: creative || undefined,
      useragent: type === 'start_session' ? navigator.userAgent : undefined,
    });
  }

  /** "request_ad" or "complete_ad", with how it went. */
  reportAdEvent(type: string, message: unknown, provider: string): void {
    this.post('/set/error.php', {
      provider_name: provider,
      ip: this.address,
      domain: this.domain,
      game_bundle: this.bundle,
      session_num: String(this.sessionNumber),
      locale: this.locale,
      event_type: type,
      provider_call_num: this.callNumber,
      message,
      placement: 'unknown',
    });
    this.lines = [...this.lines, `[${provider}] ${type} : ${String(message)}`].slice(-RING_SIZE);
  }

  /** An ad is to be shown, or would have been without a blocker. */
  reportPlacement(type: string, hasBlocker: boolean): void {
    if (!this.isStarted) return;
    this.post('/set/', {
      domain: this.domain,
      bundle: this.bundle,
      pl_type: type,
      platform: isMobile(navigator) ? 'mobile' : 'desktop',
      adblock: hasBlocker ? 1 : 0,
    });
  }

  setProviderCallNum(n: number): void {
    this.callNumber = n + 1;
  }

  /** The last ad reports, for crash reports. */
  getErrorLog(): string {
    return this.lines.join(';');
  }

  private begin(url: string, reply: string | null): void {
    const { result } = parseDocument(reply) ?? {};
    if (!isObject(result)) {
      const right = '{ "result": { "ip": "1.2.3.4", "locale": "de" } }, with "Access-Control-Allow-Origin: *"';
      return this.sdk.log.log(
        `No events are sent: ${url} answers ${reply || 'nothing'}, and should answer like ${right}`,
      );
    }
    this.address = String(result.ip ?? '');
    this.locale = String(result.locale ?? '');
    this.isInitialised = true;
    this.sendEvent('start_session');
    for (const [type, creative] of this.queue) this.sendEvent(type, creative);
    this.queue = [];
  }

  private post(path: string, data: object): void {
    const url = below(this.sdk.settings.statistics, path);
    if (url) new SdkLoader().load({ url, method: SdkMethod.POST, contentType: 'application/json', data });
  }
}
