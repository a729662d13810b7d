import type { SymbolName } from '../symbols/contract';

/** Effects that share the sound of a symbol. */
const shared = {
  swing_sword: 'swing_slash',
  swing_sword2: 'swing_slash',
  swing_spear: 'swing_pierce',
  swing_punch: 'swing_melee',
  shoot_throw: 'shoot_arrow',
  shoot_spell: 'shoot_arrow',
  shoot_gun: 'shoot_handgun',
  spell_arrow: 'spell_rainarrow',
  hit_punch: 'hit_melee',
  hit_gun: 'hit_melee',
  hit_stone: 'hit_melee',
  hit_sword: 'hit_slash',
  hit_sword2: 'hit_slash',
  hit_sword_wood: 'hit_slash',
  explode_nuclear: 'explode_bomb',
  falling_ground: 'sfx_falling_ground',
} satisfies Record<string, SymbolName>;

/** Effects that play the symbol of their own name. */
const own = [
  ['voice_alien_victory1', 'voice_alien_attack1', 'voice_alien_hit1', 'voice_alien_die1'],
  ['voice_male_victory1', 'voice_male_attack1', 'voice_male_hit1', 'voice_male_die1'],
  ['voice_male_victory2', 'voice_male_attack2', 'voice_male_hit2', 'voice_male_die2'],
  ['voice_girl_victory1', 'voice_girl_attack1', 'voice_girl_hit1', 'voice_girl_die1'],
  ['voice_girl_victory2', 'voice_girl_attack2', 'voice_girl_hit2', 'voice_girl_die2'],
  ['swing_staff', 'swing_lightsaber', 'swing_thunder'],
  ['shoot_arrow', 'shoot_shotgun', 'shoot_machinegun', 'shoot_beam', 'shoot_tower'],
  ['spell_fire', 'spell_ice', 'spell_thunder', 'spell_tornado', 'spell_meteorfall', 'spell_poison'],
  ['spell_heal', 'spell_regen', 'spell_resurrect', 'spell_haste', 'spell_slow', 'spell_stop'],
  ['spell_rage', 'spell_shield', 'spell_giant', 'spell_mini'],
  ['hit_spear', 'hit_arrow', 'hit_spell', 'explode_gas', 'explode_tnt'],
  ['destroy_crypt', 'destroy_tower'],
] as const satisfies readonly (readonly SymbolName[])[];

/** How looks name whose voice they have. */
export type Voice = 'male' | 'male2' | 'girl' | 'girl2' | 'alien';

/** The names of the game's sound effects, as weapons, voices and spells know them. */
export type SoundName = keyof typeof shared | (typeof own)[number][number];

export const soundSymbols: ReadonlyMap<string, SymbolName> = new Map<string, SymbolName>([
  ...own.flat().map(name => [name, name] as const),
  ...Object.entries(shared),
]);
