/** What word processors make of quotes, dots and dashes, and what the game's fonts have for it. */
const plain: Readonly<Record<string, string>> = {
  '‘': "'",
  '’': "'",
  '“': '"',
  '”': '"',
  '…': '...',
  '–': '-',
  '—': '-',
  '\u00a0': ' ',
};

/** Names a letter that would be missing on the screen. `place` tells where the text stands. */
export function checkLetters(place: string, text: string): void {
  const [letter] = /[^ -~\n]/.exec(text) ?? [];
  if (letter === undefined) return;
  const help =
    letter in plain ? `Write ${plain[letter]} there.` : 'Write it with the letters of a keyboard from A to Z.';
  throw new Error(`${place}: "${text}" has ${letter}, which the fonts of the game lack. ${help}`);
}
