import type { AdOverlay } from '../AdOverlay';

interface HistoryRules {
  /** The browser takes back the entry that belongs to the page. */
  readonly stepsBack: boolean;
  /** Once is enough, also when the player has followed a link. */
  readonly stepsOnce: boolean;
}

const addEntry = (): void => history.pushState(null, document.title, location.href);

/**
 * A page of the partner, over the whole screen. It sends no messages: when it loads for the first time, it's ready, and when it does so
 * again, the player has followed a link in it. The browser's way back closes it, and the game stays.
 */
export class PageFrame {
  isLoaded = false;
  /** Also when nobody waits for it any more. */
  isLoading = false;
  private readonly element = document.createElement('iframe');
  private isShown = false;
  private keptListener: typeof window.onpopstate = null;

  constructor(
    private readonly overlay: AdOverlay,
    private readonly rules: HistoryRules,
  ) {}

  /**
   * Answers whether it has loaded. Where a server is gone or blocked, some browsers load a page of their own and others nothing, so who can
   * find out whether the server is there hands that in.
   */
  async load(address: string, serverAnswer = Promise.resolve(true)): Promise<boolean> {
    this.element.style.cssText = 'position:absolute;width:100%;height:100%;border:0;visibility:hidden';
    this.isLoading = true;
    const loaded = new Promise<boolean>(resolve => {
      this.element.onload = () => resolve(true);
    });
    this.element.src = address;
    this.overlay.adContainer.append(this.element);
    this.isLoaded = (await serverAnswer) && (await loaded);
    this.isLoading = false;
    if (!this.isLoaded) this.drop();
    return this.isLoaded;
  }

  /** Calls `left` when the player has left the page. */
  show(left: () => void): void {
    this.isShown = true;
    this.element.style.visibility = 'visible';
    this.overlay.showSpinner(false);
    this.keptListener = window.onpopstate;
    addEntry();
    window.onpopstate = () => {
      if (this.rules.stepsBack) addEntry();
      left();
    };
    this.element.onload = () => {
      left();
      if (this.rules.stepsBack && !this.rules.stepsOnce) history.back();
    };
  }

  /** The next time it's fetched anew. */
  private drop(): void {
    this.element.onload = null;
    this.element.remove();
  }

  /** A page that nobody has seen stays for the next time. */
  hide(): void {
    if (!this.isShown) return;
    this.isShown = this.isLoaded = false;
    this.drop();
    window.onpopstate = this.keptListener;
    if (this.rules.stepsBack) history.back();
  }
}
