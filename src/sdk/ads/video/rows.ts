import type { AdProviderRow } from '../engine';

export const videoProviders: readonly AdProviderRow[] = [];
