/** What the guild's board says about a battle. */
export interface QuestRow {
  readonly name: string;
  readonly desc: string;
  /** In gold. */
  readonly reward: int;
  /** How hard it is, from 1 to 7. */
  readonly rank: int;
}

const slay = 'Slay target enemy';
const survive = 'Survive!';

/** By the battle's number: the missions of the story, and from 21 on the quests. */
export const quests: Readonly<Record<int, QuestRow | undefined>> = {
  1: { name: 'First Mission', desc: 'Story Chapter 01', reward: 2000, rank: 1 },
  2: { name: 'Mission 02', desc: 'Story Chapter 02', reward: 4000, rank: 1 },
  3: { name: 'Mission 03', desc: 'Story Chapter 03', reward: 6000, rank: 2 },
  4: { name: 'Mission 04', desc: 'Story Chapter 04', reward: 8000, rank: 3 },
  5: { name: 'Mission 05', desc: 'Story Chapter 05', reward: 10000, rank: 2 },
  6: { name: 'Mission 06', desc: 'Story Chapter 06', reward: 12000, rank: 3 },
  7: { name: 'Mission 07', desc: 'Story Chapter 07', reward: 14000, rank: 3 },
  8: { name: 'Mission 08', desc: 'Story Chapter 08', reward: 16000, rank: 3 },
  9: { name: 'Mission 09', desc: 'Story Chapter 09', reward: 18000, rank: 4 },
  10: { name: 'Mission 10', desc: 'Story Chapter 10', reward: 20000, rank: 4 },
  11: { name: 'Mission 11', desc: 'Story Chapter 11', reward: 25000, rank: 4 },
  12: { name: 'Final Mission', desc: 'Story Chapter 12', reward: 30000, rank: 5 },
  21: { name: 'Bulgar Havok', desc: slay, reward: 1000, rank: 1 },
  22: { name: 'Wizard Apprentice', desc: slay, reward: 1200, rank: 1 },
  23: { name: 'Pirate Invitation', desc: slay, reward: 1500, rank: 1 },
  24: { name: 'Eastern Warrior', desc: slay, reward: 1600, rank: 1 },
  25: { name: "Don't disturb my home!", desc: slay, reward: 3000, rank: 2 },
  26: { name: "Robin's Hideout", desc: slay, reward: 2000, rank: 2 },
  27: { name: 'Maid Cafe', desc: slay, reward: 2500, rank: 2 },
  28: { name: 'Snowball Festival', desc: slay, reward: 2500, rank: 2 },
  29: { name: 'Ghost Haunt', desc: slay, reward: 4000, rank: 3 },
  30: { name: 'Friday the 13th?', desc: slay, reward: 3200, rank: 3 },
  31: { name: "Mike's Revenge", desc: slay, reward: 6000, rank: 3 },
  32: { name: 'Trickster Show', desc: survive, reward: 3500, rank: 3 },
  33: { name: 'Assasinate', desc: survive, reward: 4500, rank: 4 },
  34: { name: 'Daviravure WarZone!?', desc: slay, reward: 4500, rank: 4 },
  35: { name: 'Java Island', desc: slay, reward: 5000, rank: 4 },
  36: { name: 'Kangroo Rush!', desc: survive, reward: 5500, rank: 4 },
  37: { name: 'Assasinate II', desc: survive, reward: 7000, rank: 5 },
  38: { name: "Mike's Revenge II", desc: slay, reward: 10000, rank: 5 },
  39: { name: 'Last Samurai', desc: slay, reward: 8000, rank: 5 },
  40: { name: 'Its Spartan!!!', desc: slay, reward: 8500, rank: 5 },
  41: { name: 'Orca King', desc: slay, reward: 18000, rank: 6 },
  42: { name: "Mike's Revenge III", desc: slay, reward: 15000, rank: 6 },
  43: { name: 'Assasinate III', desc: survive, reward: 12000, rank: 6 },
  44: { name: 'Demon Lord', desc: slay, reward: 19000, rank: 6 },
  45: { name: 'Ally of Justice', desc: slay, reward: 35000, rank: 7 },
  46: { name: 'P-Bot Activated!', desc: slay, reward: 30000, rank: 7 },
  47: { name: 'Femme Fatale', desc: slay, reward: 25000, rank: 7 },
  48: { name: 'Myth Warrior', desc: slay, reward: 27000, rank: 7 },
  49: { name: 'Snow Giant', desc: slay, reward: 25000, rank: 7 },
  50: { name: "Oh snap!!, it's GRIM!", desc: slay, reward: 40000, rank: 7 },
};

type Offer = readonly [int, int, int, int];

/** The quests beside each mission, from the first on: one of four choices. The last row is for those who know the story's end. */
export const offers: readonly (readonly [Offer, Offer, Offer, Offer])[] = [
  [
    [21, 22, 23, 24],
    [21, 22, 23, 24],
    [21, 22, 23, 24],
    [21, 22, 23, 24],
  ],
  [
    [21, 22, 25, 26],
    [21, 23, 26, 27],
    [22, 24, 25, 28],
    [21, 22, 27, 28],
  ],
  [
    [21, 22, 25, 30],
    [21, 23, 26, 29],
    [22, 24, 27, 28],
    [21, 22, 27, 32],
  ],
  [
    [21, 22, 23, 24],
    [25, 26, 27, 28],
    [25, 29, 30, 32],
    [24, 25, 27, 32],
  ],
  [
    [21, 22, 23, 24],
    [25, 26, 27, 28],
    [29, 30, 31, 32],
    [25, 31, 32, 33],
  ],
  [
    [21, 22, 25, 26],
    [23, 24, 27, 28],
    [29, 30, 31, 32],
    [31, 32, 33, 34],
  ],
  [
    [21, 28, 31, 35],
    [23, 24, 27, 36],
    [29, 30, 31, 32],
    [31, 32, 33, 34],
  ],
  [
    [27, 28, 31, 35],
    [29, 30, 34, 36],
    [29, 32, 31, 38],
    [25, 32, 33, 37],
  ],
  [
    [27, 28, 31, 35],
    [34, 36, 39, 40],
    [29, 32, 31, 38],
    [25, 32, 33, 37],
  ],
  [
    [27, 28, 35, 41],
    [25, 34, 36, 41],
    [29, 32, 39, 40],
    [31, 38, 33, 37],
  ],
  [
    [23, 26, 35, 41],
    [25, 34, 36, 41],
    [29, 32, 40, 43],
    [31, 38, 42, 44],
  ],
  [
    [23, 26, 35, 41],
    [25, 34, 36, 49],
    [29, 32, 40, 43],
    [31, 38, 42, 44],
  ],
  [
    [25, 27, 44, 49],
    [45, 46, 47, 48],
    [32, 35, 40, 41],
    [36, 43, 42, 50],
  ],
];
