import { isMobile } from '../../kernel/isMobile';
import { pixelRatio } from '../../kernel/pixelRatio';
import type { Sdk } from '../Sdk';
import { InternalEvent } from './events';

export interface Size {
  width: number;
  height: number;
}

type Target = HTMLElement | string | null | undefined;

/** An element, or the one of the page with the id. */
const resolveElement = (target: Target): HTMLElement | null =>
  typeof target === 'string' ? document.getElementById(target) : target?.nodeType ? target : null;

const indexOf = (layer: HTMLElement): number => parseInt(layer.style.zIndex, 10);

/** Everything that the SDK shows lies in one container over the game, in layers that are numbered from the bottom up. */
export class LayerManager {
  private readonly container = document.createElement('div');
  private root: HTMLElement | null = null;

  constructor(private readonly sdk: Sdk) {
    this.container.id = 'sdk_root_div';
    this.container.style.cssText =
      'width:100%;height:100%;z-index:1024;margin:0;left:0;top:0;position:absolute;pointer-events:none';
  }

  setRoot(element: HTMLElement | null): void {
    if (!element || element === this.root) return;
    if (!this.root) window.addEventListener('resize', () => this.sdk.hub.dispatch(InternalEvent.WINDOW_RESIZE));
    this.root = element;
    element.append(this.container);
  }

  attachToBody(): void {
    if (!this.root) this.setRoot(document.body);
  }

  detachOverlay(): void {
    this.container.remove();
  }

  /** Makes way for what a portal shows below. */
  setHidden(isHidden: boolean): void {
    this.container.style.display = isHidden ? 'none' : '';
  }

  getRootElement(): HTMLElement | null {
    return this.root;
  }

  addLayer(target: Target): void {
    this.insertLayer(target, this.layerCount());
  }

  insertLayer(target: Target, index = -1): void {
    const element = resolveElement(target);
    if (!element || this.layerIndexOf(element) === index) return;
    this.removeChild(element);
    const place = Math.min(Math.max(index, 0), this.layerCount());
    this.shiftLayers(place, 1);
    element.style.zIndex = String(place);
    element.style.position = 'absolute';
    this.container.append(element);
  }

  removeChild(target: Target): HTMLElement | null {
    const element = resolveElement(target);
    const index = this.layerIndexOf(element);
    return index < 0 ? element : this.removeLayerAt(index);
  }

  removeLayerAt(index: number): HTMLElement | null {
    const layer = this.layerAt(index);
    layer?.remove();
    if (layer) this.shiftLayers(index + 1, -1);
    return layer;
  }

  moveLayer(target: Target, index: number): void {
    this.insertLayer(this.removeChild(target), index);
  }

  swapLayersAt(first: number, second: number): void {
    if (first < 0 || second < 0) return;
    const top = this.layerCount();
    const [a, b] = [this.layerAt(Math.min(first, top)), this.layerAt(Math.min(second, top))];
    if (a && b) [a.style.zIndex, b.style.zIndex] = [b.style.zIndex, a.style.zIndex];
  }

  swapLayers(first: Target, second: Target): void {
    this.swapLayersAt(this.layerIndexOf(first), this.layerIndexOf(second));
  }

  layerIndexOf(target: Target): number {
    const element = resolveElement(target);
    return element?.parentNode === this.container ? indexOf(element) : -1;
  }

  contains(target: Target): boolean {
    return this.container.contains(resolveElement(target));
  }

  layerAt(index: number): HTMLElement | null {
    return this.layers().find(layer => indexOf(layer) === index) ?? null;
  }

  getLayerById(id: string): HTMLElement | null {
    const element = resolveElement(id);
    return this.contains(element) ? element : null;
  }

  layerCount(): number {
    return this.container.childElementCount;
  }

  /** In pixels of the device; -1 before there is a root. */
  getRootSize(): Size {
    if (!this.root) return { width: -1, height: -1 };
    const ratio = pixelRatio();
    return { width: this.root.clientWidth * ratio, height: this.root.clientHeight * ratio };
  }

  /** The window, turned as the game is: its element may be turned already while the window still turns. */
  getWindowSize(): Size {
    const { innerWidth, innerHeight } = window;
    const isTurned = !!this.root && this.root.clientWidth > this.root.clientHeight && innerWidth < innerHeight;
    return isTurned ? { width: innerHeight, height: innerWidth } : { width: innerWidth, height: innerHeight };
  }

  /** The screen, turned as the window is. */
  getScreenSize(): Size {
    const { outerWidth, outerHeight, screen } = window;
    const isWide = screen.width > screen.height && outerWidth > outerHeight;
    const isTall = screen.width < screen.height && outerWidth < outerHeight;
    const [width, height] = isWide || isTall ? [screen.width, screen.height] : [screen.height, screen.width];
    const ratio = isMobile(navigator) ? pixelRatio() : 1;
    return { width: Math.max(width, outerWidth) * ratio, height: Math.max(height, outerHeight) * ratio };
  }

  private layers(): HTMLElement[] {
    return Array.from(this.container.children) as HTMLElement[];
  }

  private shiftLayers(from: number, step: number): void {
    for (const layer of this.layers()) if (indexOf(layer) >= from) layer.style.zIndex = String(indexOf(layer) + step);
  }
}
