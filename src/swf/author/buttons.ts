import { buttonStates, HAS_BLEND_MODE, HAS_FILTERS, SWFButtonRecord } from '../data/buttons';
import { TagDefineButton2, TagDefineButtonSound } from '../tags/buttonTags';
import type { Character } from './Character';
import { blendCodeOf, colorOf, matrixOf, type Look } from './placement';
import { soundInfo } from './Timeline';

/** What a state shows, the lowest first: characters as they are, or each with its look. */
export type ButtonState = Character | readonly (Character | readonly [Character, Look])[];

export interface ButtonOptions {
  up: ButtonState;
  /** Where missing, these states look like the one before. */
  over?: ButtonState;
  down?: ButtonState;
  /** Where the button can be hit; without it, where it shows while it is up. */
  hit?: ButtonState;
  /** Sounds for coming over the button, leaving it, pressing it and letting it go. */
  sounds?: { over?: Character; out?: Character; down?: Character; up?: Character };
}

const isLook = (item: Character | readonly [Character, Look]): item is readonly [Character, Look] =>
  Array.isArray(item);

export function defineButton(characterId: uint, options: ButtonOptions): TagDefineButton2 {
  const { up, over = up, down = over, hit = up } = options;
  const tag = new TagDefineButton2();
  tag.characterId = characterId;
  for (const [state, shown] of Object.entries({ up, over, down, hit })) {
    const items = Array.isArray(shown)
      ? (shown as readonly (Character | readonly [Character, Look])[])
      : [shown as Character];
    items.forEach((item, index) => {
      const [character, look] = isLook(item) ? item : [item, {}];
      const record = new SWFButtonRecord();
      record.flags = buttonStates[state as keyof typeof buttonStates];
      record.characterId = character.id;
      record.placeDepth = index + 1;
      record.placeMatrix = matrixOf(look);
      record.colorTransform = colorOf(look);
      if (look.filters) {
        record.flags |= HAS_FILTERS;
        record.filterList = [...look.filters];
      }
      if (look.blendMode) {
        record.flags |= HAS_BLEND_MODE;
        record.blendMode = blendCodeOf(look);
      }
      tag._characters.push(record);
    });
  }
  return tag;
}

export function defineButtonSound(
  buttonId: uint,
  { out, over, down, up }: NonNullable<ButtonOptions['sounds']>,
): TagDefineButtonSound {
  const tag = new TagDefineButtonSound();
  tag.buttonId = buttonId;
  const info = (sound?: Character) => (sound ? soundInfo() : null);
  return Object.assign(tag, {
    buttonSoundChar0: out?.id ?? 0,
    buttonSoundInfo0: info(out),
    buttonSoundChar1: over?.id ?? 0,
    buttonSoundInfo1: info(over),
    buttonSoundChar2: down?.id ?? 0,
    buttonSoundInfo2: info(down),
    buttonSoundChar3: up?.id ?? 0,
    buttonSoundInfo3: info(up),
  });
}
