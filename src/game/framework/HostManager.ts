import type { DisplayObject } from '../../display/DisplayObject';
import type { DisplayObjectContainer } from '../../display/DisplayObjectContainer';
import type { MovieClip } from '../../display/MovieClip';
import { definitionOf, gameClass } from '../../kernel/class';
import { trace } from '../../kernel/log';
import { create } from '../symbols/create';
import { ad4399 } from './ad4399';
import { adNetworks } from './adNetworks';
import { CPMStarAdLoader } from './CPMStarAdLoader';

/** What web portals could hook into: ads and statistics. All hooks are off. */
export class HostManager {
  static {
    gameClass(this, 'Game.Manager::HostManager');
  }

  private stageRoot: MovieClip;
  public _enable_mochibot: boolean = false;
  public _enable_ads: boolean = false;
  /** Where the game was loaded from. */
  public _host_address: string = '';
  public _host_name: string = '';
  /** "cpmstar", "mochiad" or "ad4399". */
  public _ad_type: string = 'cpmstar';
  private cpmStarPreloaderID: string = adNetworks.cpmstarPreloader;
  private cpmStarInterLevelID: string = adNetworks.cpmstarInterLevel;
  // Declared, but asked for by nobody.
  // oxlint-disable no-unused-private-class-members
  private ad4399ID: string = adNetworks.ad4399;
  private ad4399KEY: string = adNetworks.ad4399Key;
  // oxlint-enable no-unused-private-class-members
  /** A portal's client for statistics. */
  kongAPI: any = null;
  private adCont: DisplayObjectContainer | null = null;
  private ad: DisplayObject | null = null;

  constructor(stageRoot: MovieClip) {
    this.stageRoot = stageRoot;
    this.initHost();
  }

  initHost(): void {
    this._host_address = this.stageRoot.loaderInfo?.loaderURL ?? '';
    this._host_name = '';
    this._enable_mochibot = false;
    trace(`Host Name = ${this._host_name}`);
  }

  initMochiBot(): void {}

  adsShowPreloader(container: DisplayObjectContainer): void {
    container.visible = this._enable_ads;
    if (!this._enable_ads) return;
    this.adCont = container;
    if (this._ad_type === 'cpmstar') this.show(new CPMStarAdLoader(this.cpmStarPreloaderID));
    else if (this._ad_type === 'mochiad') trace('run mochi ...');
    else if (this._ad_type === 'ad4399') this.show(new ad4399());
  }

  adsShowInGame(container: DisplayObjectContainer): void {
    container.visible = this._enable_ads;
    if (!this._enable_ads) return;
    this.adCont = container;
    if (this._ad_type === 'cpmstar') this.show(new CPMStarAdLoader(this.cpmStarInterLevelID));
  }

  adsShowKong(container: DisplayObjectContainer): void {
    container.visible = true;
    this.adCont = container;
    this.show(create('kong_ads_mc'));
  }

  private show(ad: DisplayObject): void {
    this.ad = ad;
    this.adCont!.addChild(ad);
  }

  adRemove(): void {
    if (!this.adCont) return;
    if (this.ad) this.adCont.removeChild(this.ad);
    this.ad = null;
    if (this._ad_type === 'mochiad')
      definitionOf<{ unload(container: DisplayObjectContainer): void }>('MochiAd')?.unload(this.adCont);
    this.adCont = null;
  }
}
