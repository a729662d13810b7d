import { getPlatform } from '../../core/BrowserInfo';
import type { Size } from '../../core/LayerManager';
import type { Attempt } from '../engine';
import { getConfigValue, type AdConfig } from '../provider';
import { ImaEngine } from './ImaEngine';
import { stageSize } from './stageSize';

/** Ads of this network can be programs, which draw themselves anew only when their size changes. */
export const hasPrograms = (config: AdConfig): boolean => getConfigValue(config, 'VAST') === '1';

export function cpmstarSize(): Size {
  // Chrome on iPhones tells the window's size of a moment ago.
  const isLate = getPlatform() === 'ios' && navigator.userAgent.includes('CriOS');
  return isLate ? stageSize(document.body.clientWidth, document.body.clientHeight) : stageSize();
}

export class CpmstarEngine extends ImaEngine {
  private readonly fit = (): void => {
    const { width, height } = cpmstarSize();
    this.resize(width, height);
  };

  override initialize(config: AdConfig): void {
    super.initialize(config);
    window.removeEventListener('focus', this.fit);
    if (hasPrograms(config)) window.addEventListener('focus', this.fit);
  }

  override start(attempt: Attempt): void {
    this.host.surface.show();
    super.start(attempt);
  }

  override resize(width: number, height: number): void {
    super.resize(width, height);
    if (hasPrograms(this.config)) super.resize(width - 1, height);
  }

  protected override onStarted(attempt: Attempt): void {
    if (hasPrograms(this.config)) this.fit();
    super.onStarted(attempt);
  }
}
