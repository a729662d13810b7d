import { isListed } from '../core/addresses';
import type { Sdk } from '../Sdk';
import type { Settings } from '../settings';
import type { ServiceProviderAdapter } from './adapter';
import { ConsoleAdapter } from './ConsoleAdapter';
import { FBInstantAdapter } from './FBInstantAdapter';
import { GameDistributionConsole } from './GameDistributionConsole';
import { IWinConsole } from './IWinConsole';
import { MSNConsole } from './MSNConsole';
import { OtherAdapter } from './OtherAdapter';
import type { PortalConsole } from './PortalConsole';
import { ShockwaveConsole } from './ShockwaveConsole';
import { YandexAdapter } from './YandexAdapter';

/** What is special about a portal. */
export interface Portal {
  /** In settings and reports, and in the name of the player's store. */
  readonly name: string;
  /** Speaks with the portal's script. Where there is none, the game is on a page like any other. */
  readonly makeAdapter?: (sdk: Sdk, portal: Portal) => ServiceProviderAdapter;
  /** One of the partner's own: a link brings the player's game along, and the logo leads home without asking where that is. */
  readonly isPartners?: true;
  /** Ads and statistics are the portal's affair. */
  readonly isStrict?: true;
  /** It shows the game with the SDK that it was given, never with a newer copy. */
  readonly keepsSdk?: true;
  /** It stops the game for ads of its own, whenever it likes. */
  readonly pausesGame?: true;
  /** It allows no ad before one can play. */
  readonly playsBeforeAds?: true;
  /** Where earlier versions of the SDK kept the documents of players who weren't signed in. */
  readonly guestPlace?: string;
  /** It has a loading screen around the game. */
  readonly hasLoadingScreen?: true;
  /** The game begins without a way from the loading screen into its place. */
  readonly startsAtOnce?: true;
  /** Phones and computers play bundles of their own. */
  readonly splitsBundles?: true;
  /** Even so, links to stores and to the partner's home are asked for by the game's id alone. */
  readonly linksByGame?: true;
  /** The partner gets the player's game when it shows other games, so that they can go on from there. */
  readonly sharesProgress?: true;
  /** The setting with the domain that is told to servers, whatever page the game is on. */
  readonly domainSetting?: 'yandexDomain' & keyof Settings;
  /** The setting with the page that opens for "more games", in place of the ads for them. */
  readonly moreGamesSetting?: 'shockwaveHome' & keyof Settings;
}

const through =
  (Console: new (sdk: Sdk) => PortalConsole) =>
  (sdk: Sdk, portal: Portal): ServiceProviderAdapter =>
    new ConsoleAdapter(sdk, portal, new Console(sdk));

const partners = { isPartners: true, splitsBundles: true } as const;

/** Under the names by which scripts of the page know them. */
const rows = {
  CORVANE: { name: 'corvane', ...partners },
  QUILLFEN: { name: 'quillfen', ...partners },
  DUNMOOR: { name: 'dunmoor', ...partners },
  FACEBOOK_INSTANT: {
    name: 'fbinstant',
    makeAdapter: (sdk, portal) => new FBInstantAdapter(sdk, portal),
    keepsSdk: true,
    hasLoadingScreen: true,
    startsAtOnce: true,
  },
  MSN: {
    name: 'msn',
    makeAdapter: through(MSNConsole),
    isStrict: true,
    keepsSdk: true,
    pausesGame: true,
    hasLoadingScreen: true,
  },
  AOL: { name: 'aol' },
  GAME_HOUSE: { name: 'gamehouse' },
  ZYLOM: { name: 'zylom' },
  IWIN: { name: 'iwin', makeAdapter: through(IWinConsole) },
  IPLAY: { name: 'iplay' },
  WILD_TANGENT: { name: 'wildtangent' },
  HYVES_GAMES: { name: 'hyvesgames' },
  YANDEX: {
    name: 'yandex',
    makeAdapter: (sdk, portal) => new YandexAdapter(sdk, portal),
    keepsSdk: true,
    playsBeforeAds: true,
    splitsBundles: true,
    linksByGame: true,
    domainSetting: 'yandexDomain',
  },
  SHOCKWAVE: {
    name: 'shockwave',
    makeAdapter: through(ShockwaveConsole),
    isStrict: true,
    guestPlace: 'member Guest',
    moreGamesSetting: 'shockwaveHome',
  },
  GAMEDISTRIBUTION: { name: 'gamedistribution', makeAdapter: through(GameDistributionConsole), isStrict: true },
  /** Any page that the settings don't name. */
  OTHER: { name: 'other', splitsBundles: true, sharesProgress: true },
} satisfies Record<string, Portal>;

/** The names by which the settings and the page know them. */
export const ServiceProvider = Object.fromEntries(
  Object.entries(rows).map(([key, { name }]) => [key, name]),
) as Readonly<Record<keyof typeof rows, string>>;

const portals = new Map<string | undefined, Portal>(Object.values(rows).map(portal => [portal.name, portal]));

/** The adapter for the page's host, or else for its domain: the settings tell which portals these are. */
export function chooseAdapter(sdk: Sdk): ServiceProviderAdapter {
  const { log, settings, storage } = sdk;
  const find = (table: Record<string, string>, host: string | null): Portal | undefined => {
    const name = Object.entries(table).find(([key]) => isListed([key], `https://${host}`))?.[1];
    const portal = portals.get(name);
    if (name && !portal)
      log.error(`The settings name the portal "${name}"; known are ${[...portals.keys()].join(', ')}`);
    return portal;
  };
  const portal: Portal =
    find(settings.portalHosts, storage.getPageHost()) ??
    find(settings.portalDomains, storage.getSiteDomain()) ??
    rows.OTHER;
  return portal.makeAdapter?.(sdk, portal) ?? new OtherAdapter(sdk, portal);
}
