import { isMobile } from '../../kernel/isMobile';
import { CLOSE_ID, type AdOverlay } from './AdOverlay';

/** Plays no sound unless the player has asked for it by a click on the video itself. */
const isSafari = (): boolean => /^(?:(?!chrome|android).)*safari/i.test(navigator.userAgent);

/** What one provider shows on the overlay: the elements there are shared, the block inside them is its own. */
export class AdSurface {
  readonly container: HTMLElement;
  readonly video: HTMLVideoElement;

  constructor(
    private readonly overlay: AdOverlay,
    private readonly name: string,
  ) {
    this.container = overlay.adContainer;
    this.video = overlay.videoElement;
  }

  /** The provider's own block, where there is one. */
  get div(): HTMLElement | null {
    return document.getElementById(`${this.name}Div`);
  }

  /** Makes the block ready for an ad, over the whole container. It has its size at once, and is seen after `show`. */
  makeDiv(): HTMLElement {
    const div = this.div ?? document.createElement('div');
    div.id = `${this.name}Div`;
    div.style.cssText = 'position:absolute;width:100%;height:100%;visibility:hidden';
    if (!div.parentNode) this.container.append(div);
    return div;
  }

  /** Makes a block its own that a vendor has put into the container, and has it fill that. */
  claimDiv(): void {
    const found = Array.from(this.container.children).find(child => child.tagName === 'DIV' && !child.id);
    if (found && !this.div) Object.assign(found, { id: `${this.name}Div`, className: 'qfAd' });
  }

  /** Lets a vendor who doesn't tell when an ad begins draw it. It begins when something is drawn in its element. */
  whenDrawn(element: Element, begin: () => void): void {
    const watch = new MutationObserver(changes => {
      // Vendors also give the empty element a size or a place.
      if (changes.every(({ target, type }) => type === 'attributes' && target === element)) return;
      watch.disconnect();
      begin();
    });
    watch.observe(element, { attributes: true, childList: true, subtree: true });
    this.show();
  }

  /** A black one hides the game, where the ad doesn't fill the screen. */
  show({ isBlack = false } = {}): void {
    this.video.style.backgroundColor = isBlack ? 'black' : '';
    this.setVisible(true);
  }

  hide(): void {
    this.setVisible(false);
  }

  /** The vendor shows a button of its own. Ours comes all the same if its time isn't over yet. */
  removeCloseButton(): void {
    document.getElementById(CLOSE_ID)?.remove();
  }

  /** With which an ad may begin: browsers don't play what would sound before the player has touched the page. */
  getVolume({ isSilentOnPhones = false } = {}): 0 | 1 {
    return !this.overlay.isTouched || isSafari() || (isSilentOnPhones && isMobile(navigator)) ? 0 : 1;
  }

  private setVisible(isVisible: boolean): void {
    this.video.style.visibility = isVisible ? 'visible' : 'hidden';
    if (this.div) Object.assign(this.div.style, { display: isVisible ? 'block' : 'none', visibility: 'visible' });
  }
}
