import { makeNoAds, type AdManager } from './ads/AdManager';
import { QuillfenStoreButtons } from './ads/promo/QuillfenStoreButtons';
import { readBrowser } from './core/BrowserInfo';
import { CommonStore } from './core/CommonStore';
import { CrashReporter } from './core/CrashReporter';
import { EventHub } from './core/EventHub';
import { makeGameApi, type GameApi } from './core/GameApi';
import { LayerManager } from './core/LayerManager';
import { LeaderboardService } from './core/LeaderboardService';
import { Muting } from './core/Muting';
import { PhoneLifecycle } from './core/PhoneLifecycle';
import { SdkLogger } from './core/SdkLogger';
import { Starter } from './core/Starter';
import { StatsClient } from './core/StatsClient';
import { Storage } from './core/Storage';
import { makeQuillfen, type Quillfen } from './face';
import { page } from './page';
import type { ServiceProviderAdapter } from './portals/adapter';
import { chooseAdapter } from './portals/portals';
import defaults from './settings.json';
import type { Settings } from './settings';
import { LoaderAnimator } from './ui/LoaderAnimator';
import { addFont } from './ui/font';
import { PhoneWindow } from './ui/PhoneWindow';
import { Preloader } from './ui/Preloader';
import { makeUiApi, type UiApi } from './ui/UiApi';

interface Options {
  settings?: Settings;
  /** Has what only the phone application needs. */
  isPhoneBuild?: boolean;
  makeAdManager?: (sdk: Sdk) => AdManager;
}

/** One copy of the SDK. A page can have several; its parts know each other only through this. */
export class Sdk {
  readonly settings: Settings;
  readonly isPhoneBuild: boolean;
  readonly makeAdManager: (sdk: Sdk) => AdManager;
  readonly browser = readBrowser(navigator);
  readonly log = new SdkLogger(this);
  readonly hub = new EventHub(this);
  readonly layers = new LayerManager(this);
  readonly muting = new Muting(this);
  readonly stats = new StatsClient(this);
  readonly crashes: CrashReporter;
  readonly common = new CommonStore(this);
  readonly storage = new Storage(this);
  readonly animator = new LoaderAnimator(this);
  readonly leaderboard = new LeaderboardService();
  readonly adapter: ServiceProviderAdapter;
  readonly game: GameApi;
  readonly ui: UiApi;
  readonly starter: Starter;
  /** Phone application only: tells that something needs the network. */
  readonly offlineWindow = new PhoneWindow(this, 'offline');
  readonly storeButtons = new QuillfenStoreButtons(this);
  /** Made by the start. */
  adManager: AdManager | null = null;
  /** A newer copy, fetched at the start, that serves the game from then on. */
  clone: Quillfen | null = null;
  /** What the page sees of it. */
  readonly face: Quillfen;

  constructor({ settings = defaults, isPhoneBuild = true, makeAdManager = makeNoAds }: Options = {}) {
    this.settings = settings;
    this.isPhoneBuild = isPhoneBuild;
    this.makeAdManager = makeAdManager;
    this.crashes = new CrashReporter(this);
    this.adapter = chooseAdapter(this);
    this.game = makeGameApi(this);
    this.ui = makeUiApi(this);
    this.starter = new Starter(this);
    this.face = makeQuillfen(this);
  }

  /** Shows the loading screen, before the game asks for anything. */
  start(): void {
    this.log.banner(this.face.getSDKVersion());
    addFont();
    const preloader = new Preloader(this);
    preloader.start();
    // The page loads the game itself, and tells how much of it has come. Some portals have a loading screen of their own.
    window.addEventListener('gameprogress', event => {
      const [loaded, total] = (event as CustomEvent<[number, number]>).detail;
      preloader.follow(loaded, total);
      if (this.isLive) this.face.setLoadingProgress((100 * loaded) / total);
    });
    if (this.isPhoneBuild) new PhoneLifecycle(this).start();
  }

  /** True for the copy that serves the page. */
  get isLive(): boolean {
    return page.Quillfen === this.face;
  }
}
