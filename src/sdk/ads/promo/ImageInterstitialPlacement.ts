import { openWindow } from '../../core/addresses';
import type { Json } from '../../core/DocumentStore';
import type { Attempt } from '../engine';
import { AdStatus, getConfigValue } from '../provider';
import { CrossPromoPlacement } from './CrossPromoPlacement';

/** In this order on top of each other, each with where the setup names it. */
const pictureKeys = ['img', 'img_btn_url', 'img_btn_cancel'] as const;
const neededKeys = [
  ...pictureKeys,
  'url',
  'pos_btn_url_x',
  'pos_btn_url_y',
  'pos_btn_cancel_x',
  'pos_btn_cancel_y',
] as const;

/** How much of the screen's shorter side the longer side of the picture takes. */
const PART = 0.9;

function loadPicture(address: string): Promise<HTMLImageElement> {
  const picture = new Image();
  return new Promise((resolve, reject) => {
    picture.onload = () => resolve(picture);
    picture.onerror = () => reject(new Error('There was a network error.'));
    picture.src = address;
  });
}

/** In the phone application: a picture with a button that follows its link, and one that closes it. */
export class ImageInterstitialPlacement extends CrossPromoPlacement {
  /** It has a button of its own. */
  override readonly wayOutMs = -1;
  private readonly box = document.createElement('div');
  /** The picture and its two buttons. They are fetched once. */
  private pictures: HTMLImageElement[] = [];

  override applySetup(setup: Json): void {
    super.applySetup(setup);
    if (!neededKeys.every(key => key in this.config)) this.isConfigured = false;
  }

  load(attempt: Attempt): void {
    if (!this.isConfigured) attempt.tell(AdStatus.NOT_AVAILABLE);
    else if (this.pictures.length) attempt.tell(AdStatus.LOADED);
    else void this.fetch(attempt);
  }

  show(attempt: Attempt): void {
    const [, link, cancel] = this.pictures;
    link!.onclick = () => openWindow(getConfigValue(this.config, 'url'));
    cancel!.onclick = () => {
      this.hide();
      attempt.tell(AdStatus.COMPLETED);
    };
    this.overlay.adContainer.append(this.box);
    this.resize();
    this.overlay.showSpinner(false);
    attempt.tell(AdStatus.STARTED);
  }

  override hide(): void {
    this.box.remove();
  }

  override resize(): void {
    const [back] = this.pictures;
    if (!back) return;
    const { clientWidth, clientHeight } = this.overlay.adContainer;
    const scale = (PART * Math.min(clientWidth, clientHeight)) / Math.max(back.naturalWidth, back.naturalHeight);
    this.box.style.width = `${Math.trunc(back.naturalWidth * scale)}px`;
    this.box.style.height = `${Math.trunc(back.naturalHeight * scale)}px`;
  }

  private async fetch(attempt: Attempt): Promise<void> {
    try {
      this.pictures = await Promise.all(pictureKeys.map(key => loadPicture(getConfigValue(this.config, key))));
    } catch (error) {
      const { message, stack } = error as Error;
      this.sdk.crashes.report(message, stack ?? 'no stack');
      return attempt.tell(AdStatus.NOT_AVAILABLE);
    }
    this.build();
    attempt.tell(AdStatus.LOADED);
  }

  /** The buttons keep their places on the picture, whatever its size: those are told from its middle, in its own pixels. */
  private build(): void {
    const [back, link, cancel] = this.pictures as [HTMLImageElement, HTMLImageElement, HTMLImageElement];
    const { naturalWidth: width, naturalHeight: height } = back;
    const place = (picture: HTMLImageElement, x: number, y: number): void => {
      const left = 50 + (100 * (x - picture.naturalWidth / 2)) / width;
      const top = 50 + (100 * (y - picture.naturalHeight / 2)) / height;
      const size = `width:${(100 * picture.naturalWidth) / width}%;height:${(100 * picture.naturalHeight) / height}%`;
      picture.style.cssText = `position:absolute;left:${left}%;top:${top}%;${size}`;
    };
    const numberOf = (key: string): number => Number(this.config[key]) || 0;
    place(back, 0, 0);
    place(link, numberOf('pos_btn_url_x'), numberOf('pos_btn_url_y'));
    place(cancel, numberOf('pos_btn_cancel_x'), numberOf('pos_btn_cancel_y'));
    link.style.cursor = cancel.style.cursor = 'pointer';
    this.box.id = 'CorvaneInterstitialDiv';
    this.box.style.cssText = 'position:absolute;left:50%;top:50%;transform:translate(-50%,-50%)';
    this.box.append(...this.pictures);
  }
}
