import type { DataManager } from './DataManager';
import type { FieldName } from './progress';

interface Achievement {
  title: string;
  isEarned: (progress: DataManager) => boolean;
  /** The weapon that comes with it. */
  reward: FieldName;
}

/** In the order of their numbers, from 1. */
export const achievements: readonly Achievement[] = [
  { title: 'Rookie Marble Keep', isEarned: p => p.mission_stage > 4, reward: 'stock_weapon_staff04' },
  { title: 'Strong Marble Keep', isEarned: p => p.mission_stage > 8, reward: 'stock_weapon_bow05' },
  { title: 'Ballsy Marble Keep', isEarned: p => p.mission_stage > 12, reward: 'stock_weapon_greatsword06' },
  {
    title: 'My Mythical Heroes',
    isEarned: p => p.hero_1_competed >= 1 && p.hero_2_competed >= 1 && p.hero_3_competed >= 1,
    reward: 'stock_weapon_staff12',
  },
  { title: 'Seasoned Marble Keep', isEarned: p => p.stat_total_battle >= 25, reward: 'stock_weapon_sword11' },
  { title: 'Veteran Marble Keep', isEarned: p => p.stat_total_battle >= 50, reward: 'stock_weapon_sword12' },
  { title: 'Mythical Marble Keep', isEarned: p => p.stat_total_battle >= 100, reward: 'stock_weapon_greatsword12' },
  { title: 'My Multiracial Army', isEarned: p => p.getTotalSkin() >= 30, reward: 'stock_weapon_bow12' },
  { title: 'My Little Military', isEarned: p => p.getTotalWeapon() >= 50, reward: 'stock_weapon_glove12' },
  { title: 'Rich Marble Keep', isEarned: p => p.stat_money >= 500000, reward: 'stock_weapon_spear12' },
];
