import type { AdProviderRow } from '../engine';

export const pluginProviders: readonly AdProviderRow[] = [];
