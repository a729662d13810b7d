import { isSafeLink } from '../../core/addresses';
import type { Json } from '../../core/DocumentStore';
import { html, svg } from '../../core/EmbeddedFiles';
import { InternalEvent } from '../../core/events';
import { isMobile } from '../../../kernel/isMobile';
import type { Sdk } from '../../Sdk';

interface Store {
  image: string;
  url: string;
}

interface StoreList {
  name?: string;
  icon?: string;
  stores?: Store[];
}

/** The screens for which the panel is drawn: its page measures in their pixels. */
const frames = { one: [1080, 1920], two: [1920, 1080] } as const;

/** The panel or its tab moves first, then the other one. */
const SLIDE_MS = 500;
/** Some phones tell of their new size too early. */
const SECOND_LOOK_MS = 100;

const storePages = /^(https?|market|itms-apps?):/i;

/** The settings panel of the game's runtime, where there is one. */
interface Runtime {
  asc?: { panel?: { DUZOvezi?: { instance?: { on(event: 'open', listener: () => void): void } | null } } };
}

/** A tab at the upper edge of the game, from which a panel with links to the stores slides down. */
export class QuillfenStoreButtons {
  /** Whether the partner has told of stores. */
  isFilled = Promise.resolve(false);
  private isAsked = false;
  private layer: HTMLElement | null = null;
  private layout: keyof typeof frames = 'one';
  private isOpen = false;
  private isDisabled = false;
  private restsAt = 0;

  constructor(private readonly sdk: Sdk) {}

  /** Several placements can want the panel. The list is fetched for the first one. */
  fill(fetch: () => Promise<Json | null>): void {
    if (this.isAsked) return;
    this.isAsked = true;
    this.isFilled = fetch().then(list => {
      if (list) this.init(list);
      return !!list;
    });
  }

  show(): void {
    this.sdk.stats.sendEvent('store_button_show');
    this.slide(true);
  }

  close(): void {
    this.slide(false);
  }

  enable(): void {
    this.setDisabled(false);
  }

  /** Then even the tab is gone. */
  disable(): void {
    this.close();
    this.setDisabled(true);
  }

  private init({ name, icon, stores }: StoreList): void {
    const layer = html('ui/qfStoreButtonsPanel.html');
    if (!layer || !name || !icon || !stores?.length) return;
    this.layer = layer;
    layer.id = 'qfStoreButtonsParentNode';
    layer.style.cssText = 'width:100%;height:100%;top:0;left:0';
    layer.addEventListener('selectstart', event => event.preventDefault());
    this.sdk.layers.addLayer(layer);
    const { width, height } = this.measure();
    this.layout = stores.length > 1 && width >= height ? 'two' : 'one';
    layer.classList.add(`qf-${this.layout}`);
    this.find('game_name').textContent = name;
    this.find<HTMLImageElement>('game_img').src = icon;
    this.addStore('google', 'android', stores[0]!);
    if (this.layout === 'two') this.addStore('ios', 'ios', stores[1]!);
    this.find('drop_btn').append(svg('ui/storeButton.svg')!);
    this.find('drop_btn').addEventListener('click', () => this.onDropButton());
    this.setDisabled(this.isDisabled);
    this.fit();
    this.sdk.hub.on(InternalEvent.WINDOW_RESIZE, () => {
      this.fit();
      setTimeout(() => this.fit(), SECOND_LOOK_MS);
    });
    (globalThis as Runtime).asc?.panel?.DUZOvezi?.instance?.on('open', () => this.close());
  }

  private addStore(id: 'google' | 'ios', store: 'android' | 'ios', { image, url }: Store): void {
    const link = this.find<HTMLAnchorElement>(id);
    if (isSafeLink(url, storePages)) link.href = url;
    link.addEventListener('mousedown', () => this.sdk.stats.sendEvent('store_button_tap', store));
    this.find<HTMLImageElement>(`${id}_img`).src = image;
  }

  /** A second press while the panel still moves was meant for the first one. */
  private onDropButton(): void {
    if (performance.now() < this.restsAt) return;
    if (this.isOpen) this.close();
    else this.show();
  }

  private slide(isOpen: boolean): void {
    if (!this.layer || isOpen === this.isOpen) return;
    this.isOpen = isOpen;
    this.restsAt = performance.now() + SLIDE_MS;
    this.layer.classList.toggle('qf-open', isOpen);
  }

  private setDisabled(isDisabled: boolean): void {
    this.isDisabled = isDisabled;
    this.layer?.classList.toggle('qf-disabled', isDisabled);
  }

  private fit(): void {
    const { width, height } = this.measure();
    const [frameWidth, frameHeight] = frames[this.layout];
    this.layer!.style.setProperty('--unit', `${Math.min(width / frameWidth, height / frameHeight)}px`);
  }

  /** Phones are measured as they are held upright. */
  private measure(): { width: number; height: number } {
    const { innerWidth: width, innerHeight: height } = window;
    return isMobile(navigator) && width > height ? { width: height, height: width } : { width, height };
  }

  private find<T extends HTMLElement>(id: string): T {
    return this.layer!.querySelector<T>(`#${id}`)!;
  }
}
