export const ServiceProvider = {
  CORVANE: 'corvane',
  QUILLFEN: 'quillfen',
  DUNMOOR: 'dunmoor',
  FACEBOOK_INSTANT: 'fbinstant',
  MSN: 'msn',
  AOL: 'aol',
  GAME_HOUSE: 'gamehouse',
  ZYLOM: 'zylom',
  IWIN: 'iwin',
  IPLAY: 'iplay',
  WILD_TANGENT: 'wildtangent',
  HYVES_GAMES: 'hyvesgames',
  YANDEX: 'yandex',
  SHOCKWAVE: 'shockwave',
  GAMEDISTRIBUTION: 'gamedistribution',
  OTHER: 'other',
} as const;
export type ServiceProvider = (typeof ServiceProvider)[keyof typeof ServiceProvider];
