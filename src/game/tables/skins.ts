import type { CHRSkinStat } from './CHRSkinStat';
import { table } from './table';

const rows = table<CHRSkinStat>();

/** The row for an undead or a tower of this class, where the land is so restless (`unrest` in `battles.ts`, from 0 to 9). */
export const restlessRow = (classId: int, unrest: int): int => classId + 10 * unrest;

const steps = Array.from({ length: 10 }, (_, unrest) => unrest);

/** A row for each step of unrest: with every one the undead hold out longer, and they and the towers hit harder. */
const undead = (id: int, health: int, power: int, speed: number) =>
  steps.map(unrest => [restlessRow(id, unrest), health + 150 * unrest, power + 20 * unrest, speed] as const);
const tower = (id: int, health: int, power: int) =>
  steps.map(unrest => [restlessRow(id, unrest), health, power + 25 * unrest, 0] as const);

/**
 * What each look adds to a unit of any class. The shop sells them in four lines of twelve, 1 to 12, 13 to 24 and so on, and the higher a
 * look stands in its line the later it comes. Each step is worth a little more than the one before, so that there is always one to buy,
 * and each look is good for something: the first ones make soldiers cheaper, others are fast, or hold out against one element. All of
 * them walk: a class alone is so slow that half of a battle would be waiting.
 *
 * Enemies wear them, too. Where their mission gives them their health, only power, speed and defences count. That makes missions harder
 * without making armies stronger: totem carriers, who stand in mission 7, vikings (5), parade riders (6) and ninja sisters (8) hit hard
 * and are frail. What they mind tells the heroes apart: fire and arrows are Nico's, thunder is Amos's, and Hilma has only ice.
 */
export const skins = {
  // prettier-ignore
  ...rows(
    ['id', 'name', 'soundVoice', 'health', 'power', 'speed', 'melee', 'slash', 'pierce', 'fire', 'ice', 'thunder', 'costMana', 'costPrice', 'desc'],
    [1,  'Villager',        'male',     60,   0,   1,    0,    0,    0,    0,    0,    0,  -6,    500, 'Sleeps in the hat. Mornings start so early.'],
    [2,  'Shinobi',         'male2',    60,  12, 1.3,    0,    0,  0.1,    0,    0,    0,  -4,    700, 'Has lived next door for years. Nobody knew.'],
    [3,  'Lamplighter',     'male',    130,   6,   1,    0,    0,    0,  0.3,    0,    0,   0,    500, 'No lamps left to light. Wears the last one.'],
    [4,  'Mercenary',       'male2',   180,  16,   1,    0,  0.1,    0,    0,    0,    0,   2,    700, 'Fights for money. Spends it all on hats.'],
    [5,  'Phantom',         'alien',   110,  26, 1.2,  0.4,  0.2,    0, -0.2,    0,    0,  -2,    900, 'Came back for a library book. It is overdue.'],
    [6,  'Boxer',           'male',    570,   0, 0.6, -0.3, -0.4, -0.7, -0.7,    0,    0,   3,   1200, 'Shakes hands before the fight, and once during.'],
    [7,  'Mike',            'male2',  1000, -25, 0.5,  0.3, -0.3, -0.2,    0,    0,    0,   4,   1700, 'Has dressed for bed. Would like to be tired.'],
    [8,  'Bad Dream',       'alien',   950,  70, 1.1,    0,    0, -0.2, -0.2,  0.2, -0.2,   9,   3500, 'Somebody had it once. It stayed.'],
    [9,  'Myth Warrior',    'male2',   700, 110, 1.2,    0,    0,    0,    0,    0,  0.4,  11,  20000, 'Is only a legend. Please do not tell him.'],
    [10, 'Clockwork Guard', 'alien',   950, 140, 1.6, -0.3,    0,  0.3, -0.2,  0.5, -0.9,  10,  25000, 'Runs for eight days. On the ninth he thinks.'],
    [11, 'Boiler Man',      'male2',  1420,  26, 0.6,    0,    0,    0,  0.6,  0.3, -0.3,  12,  30000, 'It was cold, so he moved into the boiler.'],
    [12, 'Caped Volunteer', 'male',   1090, 122, 1.6,  0.2,  0.2,  0.2,  0.2,  0.2,  0.2,  18,  90000, 'Helps everyone. His mother wants the tablecloth back.'],
    [13, 'Bear Cub',        'girl',     30,   0,   1,    0,    0,    0,    0,  0.2,    0,  -6,    500, 'Wants to be like Hilma. Has the ears already.'],
    [14, 'Totem Carrier',   'male2',    40,  95, 1.5, 0.15,  0.5, -0.7, -0.9,  0.5,  0.8,   2,    900, 'Was told to hold it for a moment.'],
    [15, 'Viking',          'male2',   -60, 145, 2.2,  0.2,  0.2,  0.2, -0.6,  0.3,    0,   4,    900, 'Came to plunder. Stayed for the soup.'],
    [16, 'Parade Rider',    'male',     20, 100, 1.4,    0,    0,  0.2,    0,    0,    0,   5,    900, 'Joined the parade. It has not ended.'],
    [17, 'Last Samurai',    'male2',   240,  40, 1.2,    0,  0.3,    0,    0,    0,    0,   4,   1200, 'The last of his kind. So are the other five.'],
    [18, 'Goblin',          'alien',   340,  45, 1.7,    0,    0,    0,  0.1,    0,    0,   2,   1700, 'Calls it a hat. The cook calls it a pot.'],
    [19, 'Valkyrie',        'girl2',  1460,  30, 0.9, -0.2, -0.3, -0.9, -0.9,    0,  0.8,   6,   3500, 'Carries sleepers home. Some only pretend.'],
    [20, 'Angel',           'girl',    680, 101, 1.3,    0,    0,    0,  0.3,    0,  0.3,  10,  20000, 'Is good all day long. Please do not look at the stick.'],
    [21, 'Knight',          'male',   1220,  41, 0.7,    0,  0.4,  0.4,    0,    0, -0.3,  12,  25000, 'Needs an hour to get dressed, and a friend.'],
    [22, 'Temple Rider',    'male2',   900,  88, 1.4,    0,  0.2,  0.2, -0.2,  0.2,    0,  12,  25000, 'Guards a temple. It was here a moment ago.'],
    [23, 'Elephant',        'male2',  1400,  75, 0.8,  0.3,    0,    0, -0.3,    0,    0,  15,  35000, 'Remembers what you said.'],
    [24, 'P-Bot',           'alien',  1070, 107, 0.9,  0.3,  0.3,  0.3,    0,    0, -0.3,  16,  50000, 'Waited for letters for years. Now it fetches them.'],
    [25, 'Mushroom Picker', 'male',     25,   5,   1,    0,    0,    0,    0,    0,    0,  -6,    500, 'Found a big one. The basket was full.'],
    [26, 'Robin',           'male2',    60,  14, 1.1,    0,    0,  0.2,    0,    0,    0,  -4,    500, 'Hides among the birds. They have noticed.'],
    [27, 'Troublemaker',    'girl2',   130,  24, 1.1,    0,    0,    0,    0,    0,    0,   0,    700, 'Has been sent out of every room in the land.'],
    [28, 'Pirate',          'male2',   200,  20,   1,    0,  0.2,    0,    0,    0,    0,   3,    900, 'Sends an invitation first. It lists your valuables.'],
    [29, 'Scarecrow',       'male',    260,  26,   1,    0,    0,  0.5, -0.5,    0,    0,   1,   1200, 'Loves birds. Has never met one.'],
    [30, 'Rooftop Ninja',   'male',    250,  63, 1.4,    0,    0,    0,    0,    0,    0,  -1,   1700, 'Knows every roof in town, and which ones leak.'],
    [31, 'Stage Magician',  'male2',   490,  85, 1.1,    0,    0,    0,  0.3,  0.3,  0.3,   7,   3500, 'Can make a coin vanish. Usually yours.'],
    [32, 'Ninja Sister',    'girl',    150, 128, 1.7,  0.4,  0.4, -0.9, -0.9,  0.5, -0.9,  -4,   5000, 'Taught her brother everything but one thing.'],
    [33, 'Kangaroo',        'alien',   730,  98, 1.5,  0.4,    0,    0,    0,    0,    0,  10,  20000, 'Does the boxing. The one in the pouch counts points.'],
    [34, 'Firefly Keeper',  'male',    640,  75,   1,    0,    0,    0,  0.5,    0,  0.5,   7,  20000, 'The fireflies agreed to come. He was not asked.'],
    [35, 'Rice Cake',       'girl2',  1280,  28,   1,  0.6, -0.2,    0,    0,    0,    0,   9,  25000, 'Please ask before you press the cheeks.'],
    [36, 'Photographer',    'male',   1180, 131, 1.6,    0,    0,    0,    0,    0,    0,  15,  60000, 'Wants everyone in the picture. Please hold still.'],
    [37, 'Druid',           'male2',    20,   0,   1,    0,    0,    0,    0,    0,  0.2,  -6,    500, 'Talks to trees. They have asked him to be brief.'],
    [38, 'Merman',          'alien',   100,   5,   1,    0,    0,    0,  0.1,  0.3, -0.2,  -4,    500, 'Does not like to get wet.'],
    [39, 'Cafe Maid',       'girl',    150,  19, 1.2,    0,    0,    0,    0,    0,    0,   0,    700, 'Carries six cups. Throws five.'],
    [40, 'Handsome Man',    'male',    190,  31, 1.1,    0,    0,    0,    0,    0,    0,   3,    900, 'He knows.'],
    [41, 'Hermit',          'male2',   120,  60, 1.3,    0,    0,    0, -0.2,  0.2,  0.2,   2,   1000, 'Lives alone. There was a hug once.'],
    [42, 'Grim',            'alien',   310,  61,   1,  0.2,    0,    0,    0,  0.4,    0,   7,   1700, 'Digs graves. Takes it badly when people get up.'],
    [43, 'Scout',           'male',    340,  50, 1.3,    0,    0,  0.3,    0,    0,    0,   5,   1700, 'Is ready for anything but rain.'],
    [44, 'Chef',            'male2',   950,  16, 0.7, -0.3, -0.1, -0.7, -0.7,    0,    0,   6,   2200, 'The soup is ready when he says so.'],
    [45, 'Lamp Broker',     'male2',   480,  48,   1,    0,    0,    0,  0.2,    0,    0,   2,   2200, 'Sells used lamps. Do not ask who used them.'],
    [46, 'Diver',           'male',    730,  62, 0.9,    0,    0,  0.3,    0,  0.6,    0,  11,   5000, 'Took a wrong turn under the sea. Still has air.'],
    [47, 'Moth',            'alien',   770,  83, 1.6,    0,    0,    0, -0.3,    0,  0.5,  11,   5000, 'Is on your side. That is where the light is.'],
    [48, 'The Warden',      'male2',  1000, 133, 1.3,  0.3,  0.3,  0.3,  0.3,  0.3,  0.3,  18, 120000, 'Hung up his hat. Took it down again.'],
  ),
  // The player's hero, by the level of his defence. Steel hurts him, fists hardly: that is how he can hold out against the last demon, whose
  // one blow fells a soldier.
  ...rows(
    ['id', 'health', 'melee', 'slash', 'pierce'],
    [1000, 0, 0.82, -0.8, -0.4],
    [1001, 1000, 0.82, -0.8, -0.4],
    [1002, 2000, 0.82, -0.8, -0.4],
    [1003, 3000, 0.82, -0.8, -0.4],
  ),
  // The enemy's heroes, by the level that their mission gives them. Those of levels 3 and 4 live far away behind strong guards: with more
  // health their battles would only be longer.
  ...rows(
    ['id', 'health', 'power'],
    [2000, 0, 0],
    [2001, 1000, 0],
    [2002, 5000, 500],
    [2003, 3000, 200],
    [2004, 3000, 0],
    [2005, 10000, 0],
  ),
  // The undead and towers are what their classes are, and this much more.
  ...rows(
    ['id', 'health', 'power', 'speed'],
    ...undead(101, 100, 20, 0.4),
    ...undead(102, 500, 60, 1),
    ...undead(103, 0, 0, 0),
    ...tower(201, 0, 40),
    ...tower(202, 0, 300),
    ...tower(203, -1000, -30),
  ),
  // The bosses. With all the health of their classes a battle would take a quarter of an hour. They walk only while nobody stands before
  // them, so with less speed they would never get to the player's hero, and with less power soldiers would hold them up. There it is a race:
  // he falls after some fifteen blows. The demon minds arrows and fire. With longer steps he would end up on top of the hero, and hide him.
  ...rows(
    ['id', 'health', 'power', 'speed', 'melee', 'slash', 'pierce', 'fire', 'ice', 'thunder'],
    [9999, -61200, 970, 8, -0.4, 0.1, -0.9, -0.9, 0.3, 0.85],
    [9998, -167000, 400, 9, 0, 0, 0, -0.5, 0.9, 0],
  ),
};
