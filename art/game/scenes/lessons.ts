/** What the Warden says about battles, page by page. On phones the game has its own text for the tenth. */
export const lessons: readonly string[] = [
  'Good evening. I am the Warden. This is practice. Nobody gets hurt; they only fall asleep.',
  'On the left is your hero. Heroes do not walk. They hold the light.',
  'If your hero falls asleep, the battle is lost. So let others go first.',
  'This line says what wins the battle. Read it before you start.',
  'These are your soldiers. Press a picture, and that one sets off.',
  'They walk and fight by themselves. You choose who goes, and when.',
  'Eight can be out at once. With nine they start to argue.',
  'Every soldier costs mana. It comes back by itself. Waiting is also a plan.',
  'The number on the picture is the price. Strong ones cost more.',
  'The field is longer than the screen. Point at its left or right edge to look along it.',
  "This button changes between soldiers and spells. These are your hero's spells.",
  'Press a spell, then the place where it should land. It costs mana, too.',
  'You cannot cast into the dark. Send somebody ahead, and the dark moves back.',
  'This is the way out. The other one is pause, for when dinner is ready.',
  'That is all I know. Practise as long as you like. Then leave, and the night begins.',
];
