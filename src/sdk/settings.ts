import type defaults from './settings.json';

/** Texts by provider name, then by what they are. */
type PerProvider = Record<string, Record<string, string>>;

/**
 * What the owner of the game fills in: addresses, ids and keys. `docs/sdk.md` tells each one. An empty value switches off what
 * needs it, without a request.
 */
export type Settings = Omit<typeof defaults, 'clone' | 'scriptHosts' | 'portalHosts' | 'portalDomains' | 'ads'> & {
  clone: { script: string; hosts: string[] };
  scriptHosts: string[];
  portalHosts: Record<string, string>;
  portalDomains: Record<string, string>;
  ads: Omit<typeof defaults.ads, 'configs' | 'hosts' | 'accounts'> & {
    configs: Record<string, string>;
    hosts: PerProvider;
    accounts: PerProvider;
  };
};

/** An address below a base, or nothing where the base isn't set. */
export const below = (base: string, path: string): string => base && base.replace(/\/$/, '') + path;
