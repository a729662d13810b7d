/*
 * Reads and writes both generations of buttons, along with the tags that add colour and sounds to
 * them. The generations share a base class, which sorts the characters into one list for each
 * state once the layout has been read. They differ in their actions: the first has a single list,
 * the second has blocks with conditions, chained by their lengths. The sound tag doesn't touch the
 * button; it leaves its index with the timeline.
 */
import { actionList, printActions } from '../avm1/actionList';
import type { IAction } from '../avm1/IAction';
import { of, ui16 } from '../codecs';
import { buttonStates, SWFButtonCondAction, SWFButtonRecord } from '../data/buttons';
import { SWFColorTransform } from '../data/colorTransforms';
import { SWFSoundInfo } from '../data/sounds';
import { declares } from '../../kernel/class';
import { type Part } from '../layout';
import { byte, listToEnd, when } from '../parts';
import { SWFData } from '../SWFData';
import type { SWFTimelineContainer } from '../SWFTimelineContainer';
import { IDefinitionTag } from './ITag';
import { DescribedTag, tag, tagClass } from './Tag';

/**
 * Also used within `charactersAndActions`, which calls its `read` and `write` directly and takes
 * over its members.
 */
const characters = listToEnd(
  '_characters',
  (data, level) => data.readBUTTONRECORD(level),
  (data, record: SWFButtonRecord, level) => data.writeBUTTONRECORD(record, level),
);

/** What both generations of buttons share. */
class ButtonTag extends DescribedTag {
  static {
    declares(this);
  }

  /**
   * Filled by the `characters` part in the layouts of the subclasses; declared here so that the
   * shared methods can use it.
   */
  declare _characters: SWFButtonRecord[];
  /** For each state its characters, the lowest depth first. Built when the tag is read. */
  private readonly frames = new Map<string, SWFButtonRecord[]>();

  get characters(): SWFButtonRecord[] {
    return this._characters;
  }

  getRecordsByState(state: string): SWFButtonRecord[] | undefined {
    // Undefined for an unknown state, and for every state of a button that was not parsed. A state
    // without characters gives an empty array.
    return this.frames.get(state);
  }

  parse(data: SWFData, length: uint, version: uint, async: boolean = false): void {
    // Has to come first, as it fills the `_characters` that the lists are made from.
    super.parse(data, length, version, async);
    for (const [state, flag] of Object.entries(buttonStates)) {
      // A record with the bits of several states goes into several lists, as the same object.
      // `filter` makes a new array, so the sorting below leaves `_characters` in the order of the
      // file: depths 3, 1, 2 there become 1, 2, 3 in the list.
      const records = this._characters.filter(({ flags }) => flags & flag);
      this.frames.set(
        state,
        records.sort((a, b) => a.placeDepth - b.placeDepth),
      );
    }
  }

  /** @internal */
  __characterText(indent: uint): string {
    const line = (blanks: uint, text: string): string => `\n${' '.repeat(indent + blanks)}${text}`;
    const items = this._characters.map((record, index) => line(4, `[${index}] ${record.toString(indent + 4)}`));
    // Without characters there is no heading either.
    return items.length ? line(2, 'Characters:') + items.join('') : '';
  }
}

export class TagDefineButton extends tag([ui16('characterId'), characters, actionList], ButtonTag) {
  static {
    tagClass(this, 'DefineButton', { code: 7, is: IDefinitionTag });
  }

  static readonly STATE_UP: string = 'up';
  static readonly STATE_OVER: string = 'over';
  static readonly STATE_DOWN: string = 'down';
  static readonly STATE_HIT: string = 'hit';

  get actions(): IAction[] {
    // The tag's own array, not a copy.
    return this._actions;
  }

  __text(indent: uint, flags: uint): string {
    const actions = printActions(this, flags, { indent: indent + 4, end: indent + 6 });
    return (
      `ID: ${this.characterId}${this.__characterText(indent)}` +
      (this._actions.length ? `\n${' '.repeat(indent + 2)}Actions:${actions}` : '')
    );
  }
}

/** The distance to the actions, the characters, and the actions, each behind its length; the last one's is 0. */
const charactersAndActions: Part<{ _characters: SWFButtonRecord[]; _condActions: SWFButtonCondAction[] }> = {
  read(record, data, level, version) {
    // The distance is used only to tell whether there are actions. The characters are read up to
    // their end, which is where the actions start.
    const hasActions = data.readUI16() !== 0;
    characters.read(record, data, level, version);
    // Stops after the block marked as last, or at the end of the tag if no block is marked.
    // Without actions the body doesn't run at all.
    for (let isLast = !hasActions; !isLast && data.position < data.tagEnd;) {
      // A length of 0 marks the last block, but that block still has to be read, so the flag is
      // tested only on the next round.
      isLast = data.readUI16() === 0;
      record._condActions.push(new SWFButtonCondAction(data));
    }
  },
  write(record, data, level, version) {
    // Written into a part of its own first, because its length goes before it. Characters of 10
    // bytes give a distance of 12, as the two bytes of the distance count too.
    const shown = data.__newPart();
    characters.write(record, shown, level, version);
    const condActions = record._condActions as SWFButtonCondAction[];
    // Distances count from where they stand.
    data.writeUI16(condActions.length ? shown.length + 2 : 0);
    data.writeBytes(shown);
    condActions.forEach((action, index) => {
      const body = data.__newPart();
      action.publish(body);
      // Two blocks of 8 and 5 bytes get the lengths 10 and 0.
      data.writeUI16(index < condActions.length - 1 ? body.length + 2 : 0);
      data.writeBytes(body);
    });
  },
  members: [
    ...characters.members,
    {
      name: '_condActions',
      type: 'Array',
      // A new array for each tag, as `read` pushes into it.
      make: () => [],
      // Clones the blocks too, so that a copied tag shares none of them with the original.
      copy: (actions: SWFButtonCondAction[]) => actions.map(action => action.clone()),
    },
  ],
};

export class TagDefineButton2 extends tag(
  [ui16('characterId'), byte({ trackAsMenu: 0x01 }), charactersAndActions],
  ButtonTag,
) {
  static {
    tagClass(this, 'DefineButton2', { code: 34, version: 3, level: 2, is: IDefinitionTag, shownAs: 'SimpleButton' });
  }

  get condActions(): SWFButtonCondAction[] {
    // The tag's own array; blocks added to it are written with the tag.
    return this._condActions;
  }

  __text(indent: uint, flags: uint): string {
    const line = (blanks: uint, text: string): string => `\n${' '.repeat(indent + blanks)}${text}`;
    const actions = this._condActions.map((item, i) => line(4, `[${i}] ${item.toString(indent + 4, flags)}`));
    return (
      `ID: ${this.characterId}, TrackAsMenu: ${this.trackAsMenu}${this.__characterText(indent)}` +
      (actions.length ? line(2, 'CondActions:') + actions.join('') : '')
    );
  }
}

/** Colours a button of the first generation. */
export class TagDefineButtonCxform extends tag([ui16('characterId'), of(SWFColorTransform)('buttonColorTransform')]) {
  static {
    tagClass(this, 'DefineButtonCxform', { code: 23, version: 2, is: IDefinitionTag });
  }

  __text(indent: uint, flags: uint): string {
    return `ID: ${this.characterId}, ColorTransform: ${this.buttonColorTransform}`;
  }
}

/** A sound and how it starts; character 0 is none. */
const sound = <C extends string, I extends string>(character: C, info: I) =>
  [ui16(character), when(record => record[character] !== 0, of(SWFSoundInfo)(info))] as const;

/** The sounds of a button, for: leaving it, coming over it, pressing it, letting it go. */
export class TagDefineButtonSound extends tag([
  ui16('buttonId'),
  ...sound('buttonSoundChar0', 'buttonSoundInfo0'),
  ...sound('buttonSoundChar1', 'buttonSoundInfo1'),
  ...sound('buttonSoundChar2', 'buttonSoundInfo2'),
  ...sound('buttonSoundChar3', 'buttonSoundInfo3'),
]) {
  static {
    tagClass(this, 'DefineButtonSound', { code: 17, version: 2, is: IDefinitionTag });
  }

  __process(timeline: SWFTimelineContainer, index: uint): void {
    // Stores the index of this tag under the button's id, so the sounds can be found from the
    // button.
    timeline._buttonSound.set(this.buttonId, index);
  }

  __text(indent: uint, flags: uint): string {
    // Lists all four ids in the order of the layout, with 0 where there is no sound, as in
    // 0,5,0,7.
    const sounds = [this.buttonSoundChar0, this.buttonSoundChar1, this.buttonSoundChar2, this.buttonSoundChar3];
    return `ButtonID: ${this.buttonId}, ButtonSoundChars: ${sounds.join()}`;
  }
}
