import { askPhone, phone } from '../phone';
import type { Sdk } from '../Sdk';
import { isMobile } from '../../kernel/isMobile';
import { LIMIT_MS, withLimit } from './withLimit';

/** For which market the phone application was built; nothing on a web page. */
export function readMarket({ isPhoneBuild, storage }: Sdk): Promise<string> {
  const config = isPhoneBuild ? phone()?.config : undefined;
  if (!config) return Promise.resolve('');
  const read = (): Promise<string> =>
    new Promise(resolve => {
      const keep = ({ platform, projectbundle }: Record<string, unknown>): void => {
        if (projectbundle) storage.setProjectBundle(String(projectbundle));
        resolve(String(platform || ''));
      };
      config.read(['platform', 'projectbundle'], keep, () => resolve(''));
    });
  return withLimit(askPhone(read), LIMIT_MS, () => '').catch(() => '');
}

/** By this name the owner's servers know the game. */
export function bundleOf({ adapter, settings, storage }: Sdk, market: string): string {
  const { prefix, markets, mobile, desktop } = settings.bundle;
  const game = storage.getAppId();
  if (!market) return adapter.portal.splitsBundles ? game + (isMobile(navigator) ? mobile : desktop) : game;
  const parts = game.split('.');
  if (parts.length > 1 && parts[0] === 'part') parts.shift();
  const end = market === 'huawei' ? markets.huawei : markets.other;
  return storage.getProjectBundle() || prefix + [...parts, end].join('.');
}
