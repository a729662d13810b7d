import type { CHRSkinStat } from './CHRSkinStat';
import { table } from './table';

const rows = table<CHRSkinStat>();

/**
 * What each look adds to a unit of any class. The shop sells them in four lines of twelve, 1 to 12, 13 to 24 and so on, and the higher a
 * look stands in its line the later it comes. A 49th follows the last row here, and comes in `stock.ts` beside looks of its price. Whatever
 * is dearer helps more, as `npm run balance` shows. In the first missions mana is short: there a look helps only if its soldiers come nearly
 * as often as villagers. All of them walk: a class alone is so slow that half of a battle would be waiting. Those who run arrive one by one,
 * and fall so.
 *
 * Enemies wear them, too. Where one has to be stronger than that makes him, his battle tells it (`strengths` in `battles.ts`). What they mind
 * tells the heroes apart: fire and arrows are Nico's, thunder is Amos's, and Hilma has only ice.
 */
export const skins = {
  // prettier-ignore
  ...rows(
    ['id', 'name', 'soundVoice', 'health', 'power', 'speed', 'melee', 'slash', 'pierce', 'fire', 'ice', 'thunder', 'costMana', 'costPrice', 'desc'],
    [1,  'Villager',        'male',     60,   0,   1,    0,    0,    0,    0,    0,    0,  -6,    500, 'Sleeps in the hat. Mornings start so early.'],
    [2,  'Shinobi',         'male2',    60,  12, 1.3,    0,    0,  0.1,    0,    0,    0,  -5,    700, 'Has lived next door for years. Nobody knew.'],
    [3,  'Lamplighter',     'male',    130,   6,   1,    0,    0,    0,  0.3,    0,    0,  -5,    500, 'No lamps left to light. Wears the last one.'],
    [4,  'Mercenary',       'male2',   180,  16,   1,    0,  0.1,    0,    0,    0,    0,  -4,    700, 'Fights for money. Spends it all on hats.'],
    [5,  'Phantom',         'alien',   110,  26, 1.2,  0.4,  0.2,    0, -0.2,    0,    0,   0,    900, 'Came back for a library book. It is overdue.'],
    [6,  'Boxer',           'male',    570,   0, 0.6, -0.3, -0.4, -0.7, -0.7,    0,    0,  -4,   1200, 'Shakes hands before the fight, and once during.'],
    [7,  'Mike',            'male2',  1000, -25, 0.5,  0.3, -0.3, -0.2,    0,    0,    0,   4,   1700, 'Has dressed for bed. Would like to be tired.'],
    [8,  'Bad Dream',       'alien',   950,  70, 1.1,    0,    0, -0.2, -0.2,  0.2, -0.2,   8,   3500, 'Somebody had it once. It stayed.'],
    [9,  'Myth Warrior',    'male2',   700, 110, 1.2,    0,    0,    0,    0,    0,  0.4,   7,  20000, 'Is only a legend. Please do not tell him.'],
    [10, 'Clockwork Guard', 'alien',   950, 140, 1.6, -0.3,    0,  0.3, -0.2,  0.5, -0.9,   8,  25000, 'Runs for eight days. On the ninth he thinks.'],
    [11, 'Boiler Man',      'male2',  1420,  26, 0.6,    0,    0,    0,  0.6,  0.3, -0.3,   5,  30000, 'It was cold, so he moved into the boiler.'],
    [12, 'Caped Volunteer', 'male',   1090, 122, 1.6,  0.2,  0.2,  0.2,  0.2,  0.2,  0.2,   9,  90000, 'Helps everyone. His mother wants the tablecloth back.'],
    [13, 'Bear Cub',        'girl',     30,   0,   1,    0,    0,    0,    0,  0.2,    0,  -7,    500, 'Wants to be like Hilma. Has the ears already.'],
    [14, 'Totem Carrier',   'male2',   120,  60, 1.5, 0.15,  0.5, -0.7, -0.9,  0.5,  0.8,   0,    900, 'Was told to hold it for a moment.'],
    [15, 'Viking',          'male2',    90,  70, 1.2,  0.2,  0.2,  0.2, -0.6,  0.3,    0,   0,    900, 'Came to plunder. Stayed for the soup.'],
    [16, 'Parade Rider',    'male',    160,  60, 1.2,    0,    0,  0.2,    0,    0,    0,  -1,    900, 'Joined the parade. It has not ended.'],
    [17, 'Last Samurai',    'male2',   240,  40, 1.2,    0,  0.3,    0,    0,    0,    0,   0,   1200, 'The last of his kind. So are the other five.'],
    [18, 'Goblin',          'alien',   340,  45, 1.3,    0,    0,    0,  0.1,    0,    0,   1,   1700, 'Calls it a hat. The cook calls it a pot.'],
    [19, 'Valkyrie',        'girl2',  1460,  30, 0.9, -0.2, -0.3, -0.9, -0.9,    0,  0.8,   5,   3500, 'Carries sleepers home. Some only pretend.'],
    [20, 'Angel',           'girl',    680, 101, 1.3,    0,    0,    0,  0.3,    0,  0.3,   7,  20000, 'Is good all day long. Please do not look at the stick.'],
    [21, 'Knight',          'male',   1220,  41, 0.7,    0,  0.4,  0.4,    0,    0, -0.3,   8,  25000, 'Needs an hour to get dressed, and a friend.'],
    [22, 'Temple Rider',    'male2',   900,  88, 1.4,    0,  0.2,  0.2, -0.2,  0.2,    0,   7,  25000, 'Guards a temple. It was here a moment ago.'],
    [23, 'Elephant',        'male2',  1400,  75, 0.8,  0.3,    0,    0, -0.3,    0,    0,   9,  35000, 'Remembers what you said.'],
    [24, 'P-Bot',           'alien',  1070, 107, 0.9,  0.3,  0.3,  0.3,    0,    0, -0.3,   9,  50000, 'Waited for letters for years. Now it fetches them.'],
    [25, 'Mushroom Picker', 'male',     25,   5,   1,    0,    0,    0,    0,    0,    0,  -7,    500, 'Found a big one. The basket was full.'],
    [26, 'Robin',           'male2',    60,  14, 1.1,    0,    0,  0.2,    0,    0,    0,  -6,    500, 'Hides among the birds. They have noticed.'],
    [27, 'Troublemaker',    'girl2',   130,  24, 1.1,    0,    0,    0,    0,    0,    0,  -4,    700, 'Has been sent out of every room in the land.'],
    [28, 'Pirate',          'male2',   200,  20,   1,    0,  0.2,    0,    0,    0,    0,  -3,    900, 'Sends an invitation first. It lists your valuables.'],
    [29, 'Scarecrow',       'male',    260,  26,   1,    0,    0,  0.5, -0.5,    0,    0,  -1,   1200, 'Loves birds. Has never met one.'],
    [30, 'Rooftop Ninja',   'male',    250,  63, 1.4,    0,    0,    0,    0,    0,    0,  -1,   1700, 'Knows every roof in town, and which ones leak.'],
    [31, 'Stage Magician',  'male2',   490,  85, 1.1,    0,    0,    0,  0.3,  0.3,  0.3,   5,   3500, 'Can make a coin vanish. Usually yours.'],
    [32, 'Ninja Sister',    'girl',    480,  90, 1.7,  0.4,  0.4, -0.9, -0.9,  0.5, -0.9,   4,   5000, 'Taught her brother everything but one thing.'],
    [33, 'Kangaroo',        'alien',   730,  98, 1.5,  0.4,    0,    0,    0,    0,    0,   8,  20000, 'Does the boxing. The one in the pouch counts points.'],
    [34, 'Firefly Keeper',  'male',    640,  75,   1,    0,    0,    0,  0.5,    0,  0.5,   3,  20000, 'The fireflies agreed to come. He was not asked.'],
    [35, 'Rice Cake',       'girl2',  1280,  28,   1,  0.6, -0.2,    0,    0,    0,    0,   7,  25000, 'Please ask before you press the cheeks.'],
    [36, 'Photographer',    'male',   1180, 131, 1.3,    0,    0,    0,    0,    0,    0,   7,  60000, 'Wants everyone in the picture. Please hold still.'],
    [37, 'Druid',           'male2',    20,   0,   1,    0,    0,    0,    0,    0,  0.2,  -7,    500, 'Talks to trees. They have asked him to be brief.'],
    [38, 'Merman',          'alien',   100,   5,   1,    0,    0,    0,  0.1,  0.3, -0.2,  -6,    500, 'Does not like to get wet.'],
    [39, 'Cafe Maid',       'girl',    150,  19, 1.2,    0,    0,    0,    0,    0,    0,  -4,    700, 'Carries six cups. Throws five.'],
    [40, 'Handsome Man',    'male',    190,  31, 1.1,    0,    0,    0,    0,    0,    0,  -2,    900, 'He knows.'],
    [41, 'Hermit',          'male2',   120,  60, 1.3,    0,    0,    0, -0.2,  0.2,  0.2,  -1,   1000, 'Lives alone. There was a hug once.'],
    [42, 'Grim',            'alien',   310,  61,   1,  0.2,    0,    0,    0,  0.4,    0,   4,   1700, 'Digs graves. Takes it badly when people get up.'],
    [43, 'Scout',           'male',    340,  50, 1.3,    0,    0,  0.3,    0,    0,    0,   1,   1700, 'Is ready for anything but rain.'],
    [44, 'Chef',            'male2',   950,  16, 0.7, -0.3, -0.1, -0.7, -0.7,    0,    0,   2,   2200, 'The soup is ready when he says so.'],
    [45, 'Lamp Broker',     'male2',   480,  48,   1,    0,    0,    0,  0.2,    0,    0,   2,   2200, 'Sells used lamps. Do not ask who used them.'],
    [46, 'Diver',           'male',    730,  62, 0.9,    0,    0,  0.3,    0,  0.6,    0,   8,   5000, 'Took a wrong turn under the sea. Still has air.'],
    [47, 'Moth',            'alien',   770,  83, 1.2,    0,    0,    0, -0.3,    0,  0.5,   8,   5000, 'Is on your side. That is where the light is.'],
    [48, 'The Warden',      'male2',  1000, 145, 1.3,  0.3,  0.3,  0.3,  0.3,  0.3,  0.3,   9, 120000, 'Hung up his hat. Took it down again.'],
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
  // Both bosses. Their battles tell the rest.
  ...rows(['id', 'speed'], [9999, 8]),
};
