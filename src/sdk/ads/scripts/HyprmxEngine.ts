import { hostOf } from '../../core/addresses';
import { fetchReply } from '../../core/SdkLoader';
import { LIMIT_MS } from '../../core/withLimit';
import type { Attempt } from '../engine';
import { AdStatus } from '../provider';
import { VendorEngine } from '../VendorEngine';
import { makeFrame } from './makeFrame';

/** Whether a message comes from a frame, or from one inside it. */
function isWithin(source: MessageEventSource | null, frame: Window): boolean {
  let page = source as Window | null;
  while (page && page !== frame && page !== page.parent) page = page.parent;
  return page === frame;
}

/** Shows the vendor's page in a frame. At its end that leads to a page of the game's own site, which sends a message. */
export class HyprmxEngine extends VendorEngine {
  private frame: HTMLIFrameElement | null = null;
  private attempt!: Attempt;

  private readonly listen = ({ origin, source }: MessageEvent): void => {
    const domain = this.host.sdk.storage.getSiteDomain();
    const isOurs = !!domain && `.${hostOf(origin)}`.endsWith(`.${domain}`);
    if (isOurs && isWithin(source, this.frame!.contentWindow!))
      this.attempt.tell(AdStatus.COMPLETED, 'ad shown succesfully');
  };

  protected async load(): Promise<void> {
    const { name, sdk } = this.host;
    sdk.log.log(`${name}: UID: ${sdk.storage.getUserId()}`);
    for (const key of ['site', 'distributorid']) sdk.log.log(`${name}: ${key}: ${this.find(key)}`);
  }

  override request(attempt: Attempt): void {
    this.host.report('request_ad');
    const url = this.addressOf('/embedded_offers/videos_available_jsonp?callback=videosAvailable&');
    void fetchReply({ url, contentType: 'text' }, LIMIT_MS).then(reply => {
      if (reply === 'videosAvailable(1);') attempt.tell(AdStatus.LOADED);
      else attempt.tell(AdStatus.NOT_AVAILABLE, 'ad is not available');
    });
  }

  start(attempt: Attempt): void {
    this.attempt = attempt;
    const frame = (this.frame = makeFrame());
    Object.assign(frame.style, { position: 'absolute', width: '100%', height: '100%' });
    frame.onload = () => attempt.tell(AdStatus.STARTED);
    frame.src = this.addressOf('/embedded_videos/player?', 'site');
    this.host.surface.makeDiv().append(frame);
    window.addEventListener('message', this.listen);
  }

  override stop(): void {
    window.removeEventListener('message', this.listen);
    this.frame?.remove();
    this.frame = null;
  }

  private addressOf(path: string, ...keys: string[]): string {
    const values = [...keys, 'distributorid'].map(key => `&${key}=${encodeURIComponent(this.find(key))}`);
    return `${this.host.hosts.server}${path}uid=${this.host.sdk.storage.getUserId()}${values.join('')}`;
  }
}
