import { runVendorScript } from '../loadVendorScript';
import type { AdConfig } from '../provider';
import { getConfigValue } from '../provider';
import { ImaEngine } from './ImaEngine';

/** Its ad server also wants a script on the page, where that isn't the partner's own. What that does is its own affair. */
export class SmartAdServerEngine extends ImaEngine {
  private hasScript = false;

  override initialize(config: AdConfig): void {
    super.initialize(config);
    const { hosts, sdk } = this.host;
    if (!hosts.script || sdk.adapter.portal.isPartners || this.hasScript) return;
    this.hasScript = true;
    const [page, insertion] = ['scriptPage', 'insertion'].map(key => getConfigValue(config, key));
    const address = `${hosts.script}/ac?pgid=${page}&insid=${insertion}&tmstp=${Math.round(Math.random() * 1e10)}&out=js`;
    runVendorScript(address, { keepsElement: true }).catch(() => {});
  }
}
