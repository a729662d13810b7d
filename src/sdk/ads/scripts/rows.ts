import type { AdProviderRow } from '../engine';

export const scriptProviders: readonly AdProviderRow[] = [];
