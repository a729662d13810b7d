/* oxlint-disable no-unused-private-class-members -- declared for those who build on it */
import type { DisplayObjectContainer } from '../../display/DisplayObjectContainer';
import type { MovieClip } from '../../display/MovieClip';
import { gameClass } from '../../kernel/class';

/** What portals could hook into. All hooks are off. */
export class HostManager {
  static {
    gameClass(this, 'Game.Manager::HostManager');
  }

  private stageRoot: MovieClip;
  _enable_mochibot: boolean = false;
  _enable_ads: boolean = false;
  _host_address: string = '';
  _host_name: string = '';
  _ad_type: string = 'cpmstar';
  kongAPI: any = null;

  constructor(stageRoot: MovieClip) {
    this.stageRoot = stageRoot;
  }

  initHost(): void {}
  initMochiBot(): void {}
  adsShowPreloader(container: DisplayObjectContainer): void {}
  adsShowInGame(container: DisplayObjectContainer): void {}
  adsShowKong(container: DisplayObjectContainer): void {}
  adRemove(): void {}
}
