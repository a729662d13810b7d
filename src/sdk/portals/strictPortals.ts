/** On these portals neither ads nor statistics are ours. */
export const strictPortals = ['msn', 'shockwave', 'gamedistribution'];
