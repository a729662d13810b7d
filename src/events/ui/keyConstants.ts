/** The names of keys, from tables. */

type Words<S extends string> = S extends `${infer Word} ${infer Rest}` ? Word | Words<Rest> : S;

/** Numbers the names in order, from `first` on. */
function count<const S extends string>(first: uint, names: S): Record<Words<S>, uint> {
  return Object.fromEntries(names.split(' ').map((name, i) => [name, first + i])) as Record<Words<S>, uint>;
}

/** The page's key codes, and those that remote controls have in players. */
export const keyCodes = {
  ...count(8, 'BACKSPACE TAB LF'),
  ...count(13, 'ENTER'),
  ...count(13, 'CR'),
  ...count(15, 'COMMAND SHIFT CONTROL ALTERNATE'),
  ...count(20, 'CAPS_LOCK NUMPAD'),
  ...count(27, 'ESCAPE'),
  ...count(32, 'SPACE PAGE_UP PAGE_DOWN END HOME LEFT UP RIGHT DOWN'),
  ...count(45, 'INSERT DELETE'),
  ...count(48, 'NUMBER_0 NUMBER_1 NUMBER_2 NUMBER_3 NUMBER_4 NUMBER_5 NUMBER_6 NUMBER_7 NUMBER_8 NUMBER_9'),
  ...count(65, 'A B C D E F G H I J K L M N O P Q R S T U V W X Y Z'),
  ...count(96, 'NUMPAD_0 NUMPAD_1 NUMPAD_2 NUMPAD_3 NUMPAD_4 NUMPAD_5 NUMPAD_6 NUMPAD_7 NUMPAD_8 NUMPAD_9'),
  ...count(106, 'NUMPAD_MULTIPLY NUMPAD_ADD NUMPAD_ENTER NUMPAD_SUBTRACT NUMPAD_DECIMAL NUMPAD_DIVIDE'),
  ...count(112, 'F1 F2 F3 F4 F5 F6 F7 F8 F9 F10 F11 F12 F13 F14 F15'),
  ...count(186, 'SEMICOLON EQUAL COMMA MINUS PERIOD SLASH BACKQUOTE'),
  ...count(219, 'LEFTBRACKET BACKSLASH RIGHTBRACKET QUOTE'),
  ...count(0x1000000, 'RED GREEN YELLOW BLUE CHANNEL_UP CHANNEL_DOWN RECORD PLAY PAUSE STOP FAST_FORWARD REWIND'),
  ...count(0x100000c, 'SKIP_FORWARD SKIP_BACKWARD NEXT PREVIOUS LIVE LAST MENU INFO GUIDE EXIT BACK AUDIO SUBTITLE'),
  ...count(0x1000019, 'DVR VOD INPUT SETUP HELP MASTER_SHELL SEARCH'),
};

/** The texts that name keys, in the order of the characters from U+F700 on that stand for the keys. */
export const keyTexts: string[] = [];

/** Two constants for each key, from "SUFFIX:Text" or "SUFFIX" alone where that is the text: its name and its character. */
function nameKeys<const S extends string>(
  ...lines: S[]
): Record<
  `${'KEYNAME' | 'STRING'}_${Words<S> extends infer W ? (W extends `${infer N}:${string}` ? N : W & string) : never}`,
  string
> {
  const constants: Record<string, string> = {};
  for (const word of lines.join(' ').split(' ')) {
    const [suffix, text = suffix!] = word.split(':');
    constants[`KEYNAME_${suffix}`] = text;
    constants[`STRING_${suffix}`] = String.fromCharCode(0xf700 + keyTexts.length);
    keyTexts.push(text);
  }
  return constants as never;
}

export const keyNames = nameKeys(
  'UPARROW:Up DOWNARROW:Down LEFTARROW:Left RIGHTARROW:Right F1 F2 F3 F4 F5 F6 F7 F8 F9 F10 F11 F12 F13 F14 F15 F16 F17',
  'F18 F19 F20 F21 F22 F23 F24 F25 F26 F27 F28 F29 F30 F31 F32 F33 F34 F35 INSERT:Insert DELETE:Delete HOME:Home',
  'BEGIN:Begin END:End PAGEUP:PgUp PAGEDOWN:PgDn PRINTSCREEN:PrntScrn SCROLLLOCK:ScrlLck PAUSE:Pause SYSREQ:SysReq',
  'BREAK:Break RESET:Reset STOP:Stop MENU:Menu USER:User SYSTEM:Sys PRINT:Print CLEARLINE:ClrLn CLEARDISPLAY:ClrDsp',
  'INSERTLINE:InsLn DELETELINE:DelLn INSERTCHAR:InsChr DELETECHAR:DelChr PREV:Prev NEXT:Next SELECT:Select EXECUTE:Exec',
  'UNDO:Undo REDO:Redo FIND:Find HELP:Help MODESWITCH:ModeSw',
);
