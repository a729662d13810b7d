/*
 * Builds a movie's button from its tag and plays the sounds of its state changes. For each of the
 * four states, __build fills a sprite with the characters of that state's records and hands the
 * sprites to the public button. When the current state changes, __setCurrentState compares the
 * sprite shown before with the one shown now, and that pair selects the sound. The sounds are
 * looked up once, in __build, and are kept until the movie with the same UID is stopped.
 */
import { DisplayObject } from '../../display/DisplayObject';
import { SimpleButton as PublicSimpleButton } from '../../display/SimpleButton';
import { Sprite } from '../../display/Sprite';
import { as3 } from '../../kernel/class';
import { HAS_BLEND_MODE, HAS_FILTERS, type SWFButtonRecord } from '../data/buttons';
import { TagDefineButton, type TagDefineButton2, type TagDefineButtonSound } from '../tags/buttonTags';
import { placeMatrix } from './placement';
import { showsTag } from './showsTag';
import { playSound } from './sounds';

/**
 * A value that is no display object becomes null instead of being left out, so that the later
 * states keep their positions.
 */
const stateArguments = (values: readonly unknown[]): (DisplayObject | null)[] =>
  values.slice(0, 4).map(value => (value instanceof DisplayObject ? value : null));

/** A button of a movie: each state shows some characters, and each change of state may have a sound. */
export class SimpleButton extends showsTag<TagDefineButton2, typeof PublicSimpleButton>(
  PublicSimpleButton,
  'SimpleButton',
  stateArguments,
) {
  static {
    as3(this, 'flash.__native.format.swf.instance::SimpleButton', { fields: { __sound: null } });
  }

  declare __sound: TagDefineButtonSound | null;

  override __build(tag: TagDefineButton2): void {
    this.__sound = this.__data?.getButtonSound(tag.characterId) ?? null;
    const { STATE_UP, STATE_OVER, STATE_DOWN, STATE_HIT } = TagDefineButton;
    // A state without records still gets an empty sprite, so all four are there for __setStates.
    const [up, over, down, hit] = [STATE_UP, STATE_OVER, STATE_DOWN, STATE_HIT].map(state =>
      this.__processState(state, tag.getRecordsByState(state) ?? []),
    );
    this.__setStates(up!, over!, down!, hit!);
  }

  /** @internal */
  __processState(name: string, records: readonly SWFButtonRecord[]): DisplayObject {
    const state = new Sprite();
    // What is placed in it knows by this that it stands within the button.
    state.__internal.__stageParent = this;
    for (const record of records) {
      const { characterId, placeDepth } = record;
      const { numChildren } = state;
      // Depths count from 1 and indexes from 0. With three children, depth 2 gives index 1, while
      // depth 3 or more appends at index 3.
      const childIndex = placeDepth < numChildren ? placeDepth - 1 : numChildren;
      this.__data?.newDisplayObjectButtonRecord(characterId, state, childIndex, this, record);
    }
    return state;
  }

  /** @internal */
  __placeObjectButtonRecord(child: DisplayObject, record: SWFButtonRecord): void {
    if (!this.__data) return;
    const { flags, filterList, blendMode, colorTransform, placeMatrix: matrix } = record;
    // Without its flag, a filter list or blend mode in the record is ignored and the child keeps
    // what it has.
    if (flags & HAS_FILTERS) child.__setSWFFilters(filterList as Parameters<DisplayObject['__setSWFFilters']>[0]);
    if (flags & HAS_BLEND_MODE) child.__internal.__setBlendMode(blendMode);
    const dirty = colorTransform ? child.__internal.transform.__setColors(colorTransform) : 0;
    if (matrix) placeMatrix(child, matrix);
    if (dirty) child.__setDirty(dirty);
  }

  override __setCurrentState(state: DisplayObject | null): DisplayObject | null {
    // Read before the call to super, which may replace it. Setting the same state again makes no
    // sound.
    const before = this.__internal.__currentState;
    const shown = super.__setCurrentState(state);
    const now = this.__internal.__currentState;
    if (this.__sound && now && now !== before) this.__playSound(this.__sound, before, now);
    return shown;
  }

  private __playSound(sounds: TagDefineButtonSound, before: DisplayObject | null, now: DisplayObject): void {
    const play = (id: uint, info: typeof sounds.buttonSoundInfo0): void => {
      // An id of 0 means that this change has no sound.
      if (id > 0) playSound(this, this.__data?.getDefinitionTag(id) ?? null, info!);
    };
    // The order matters: over after down has to be tested before plain over, which takes the
    // remaining ways in, also from no state at all. Where one object serves as two states, the
    // first match wins.
    if (now === this.__upState) play(sounds.buttonSoundChar0, sounds.buttonSoundInfo0);
    else if (now === this.__overState && before === this.__downState)
      play(sounds.buttonSoundChar3, sounds.buttonSoundInfo3);
    else if (now === this.__overState) play(sounds.buttonSoundChar1, sounds.buttonSoundInfo1);
    else if (now === this.__downState) play(sounds.buttonSoundChar2, sounds.buttonSoundInfo2);
  }

  override __stopAllMovieClips(forUnload: boolean, swfUID: int): void {
    // Later changes of state are then silent. A negative UID never matches.
    if (swfUID >= 0 && swfUID === this.__internal.__swfUID) this.__sound = null;
    super.__stopAllMovieClips(forUnload, swfUID);
  }
}
