// Follows Google's video script (IMA) since version 3.697 of May 2025, which has no `ViewMode` any more.

import { vi } from 'vitest';

type Listeners = Map<string, (event: object) => void>;

/** Stands in for `google.ima`: writes down what it is asked, and says what the test wants. */
export function fakeIma() {
  const tags: string[] = [];
  const requests: Record<string, string>[] = [];
  const calls: string[] = [];
  let loader: Listeners;
  let manager: Listeners;
  const names = (...list: string[]) => ({ Type: Object.fromEntries(list.map(name => [name, name])) });
  const target = (listeners: Listeners) => ({
    addEventListener: (type: string, listener: (event: object) => void) => void listeners.set(type, listener),
  });
  const call =
    (name: string) =>
    (...values: unknown[]): void =>
      void calls.push(`${name}(${values.join()})`);
  const ima = {
    AdDisplayContainer: class {
      initialize = (): void => {};
      constructor(container: HTMLElement) {
        const frame = document.createElement('iframe');
        frame.width = '3000';
        const div = document.createElement('div');
        div.append(frame);
        container.append(div);
      }
    },
    AdsLoader: class {
      addEventListener = target((loader = new Map())).addEventListener;
      contentComplete = (): void => {};
      requestAds(request: Record<string, string>): void {
        requests.push(request);
        tags.push(request.adTagUrl!);
      }
    },
    AdsRequest: class {},
    AdsRenderingSettings: class {},
    AdsManagerLoadedEvent: names('ADS_MANAGER_LOADED'),
    AdErrorEvent: names('AD_ERROR'),
    AdEvent: names('LOADED', 'STARTED', 'COMPLETE', 'CLICK', 'SKIPPED', 'USER_CLOSE', 'CONTENT_RESUME_REQUESTED'),
    settings: {
      setVpaidMode: call('setVpaidMode'),
      setDisableCustomPlaybackForIOS10Plus: call('setDisableCustomPlaybackForIOS10Plus'),
    },
    ImaSdkSettings: { VpaidMode: { ENABLED: 1 } },
  };
  vi.stubGlobal('google', { ima });
  return {
    tags,
    requests,
    calls,
    /** The ad server answers; without an ad if nothing is said of it. */
    answer(hasAd = true): void {
      manager = new Map();
      const names = ['init', 'resize', 'start', 'setVolume', 'pause', 'resume', 'destroy'];
      const methods = Object.fromEntries(names.map(name => [name, call(name)]));
      const found = { ...target(manager), ...methods };
      loader.get('ADS_MANAGER_LOADED')!({ getAdsManager: () => (hasAd ? found : null) });
    },
    refuse: (error: unknown): void => loader.get('AD_ERROR')!({ getError: () => error }),
    play(type: string, isLinear = true): void {
      manager.get(type)?.({ getAd: () => ({ isLinear: () => isLinear }), getError: () => new Error('Broken ad') });
      vi.advanceTimersByTime(100);
    },
  };
}
