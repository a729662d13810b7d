import { InternalEvent } from '../core/events';
import type { Sdk } from '../Sdk';
import { OtherAdapter } from './OtherAdapter';
import { pageObject } from './PortalConsole';
import type { Portal } from './portals';

interface YaGames {
  init(): Promise<{ features: { LoadingAPI?: { ready(): void } } }>;
}

/** A page like any other, but that its portal refuses games that don't tell when one can play. */
export class YandexAdapter extends OtherAdapter {
  constructor(sdk: Sdk, portal: Portal) {
    super(sdk, portal);
    sdk.hub.on(InternalEvent.GAME_STARTED, () => void this.tellReady().catch(error => sdk.log.error(error)));
  }

  private async tellReady(): Promise<void> {
    const { features } = await pageObject<YaGames>('YaGames').init();
    features.LoadingAPI?.ready();
  }
}
