import { IllegalOperationError } from '../../core/errors/IllegalOperationError';
import { addAccessors } from '../../kernel/accessors';
import { as3, type Accessor } from '../../kernel/class';
import { Error } from '../../kernel/errors';
import { native, version } from '../../kernel/metaTags';

/** Names a font, and locks when a format begins to use it. */
export class FontDescription {
  static {
    as3(this, 'flash.text.engine::FontDescription', {
      final: true,
      meta: [native('FontDescriptionObject', 'FontDescriptionClass'), version('10')],
    });
    addAccessors(this, { guard: '__checkLocked' });
  }

  declare fontName: Accessor<string | null>;
  declare fontWeight: Accessor<string>;
  declare fontPosture: Accessor<string>;
  declare fontLookup: Accessor<string>;
  declare renderingMode: Accessor<string>;
  declare cffHinting: Accessor<string>;

  private _locked: boolean = false;
  /** @internal The one font of a movie that is meant, where several have the name. */
  _characterId: uint | null = null;
  /** @internal */
  _hash: string | null = null;

  constructor(
    fontName: string | null = '_serif',
    fontWeight: string = 'normal',
    fontPosture: string = 'normal',
    fontLookup: string = 'device',
    renderingMode: string = 'cff',
    cffHinting: string = 'horizontalStem',
  ) {
    Object.assign(this, { fontName, fontWeight, fontPosture, fontLookup, renderingMode, cffHinting });
  }

  get locked(): boolean {
    return this._locked;
  }
  set locked(value: boolean) {
    if (!!value === this._locked) return;
    this.__checkLocked();
    this._locked = !!value;
  }

  /** An unlocked description of the same font by its name alone. */
  clone(): FontDescription {
    const { fontName, fontWeight, fontPosture, fontLookup, renderingMode, cffHinting } = this;
    return new FontDescription(fontName, fontWeight, fontPosture, fontLookup, renderingMode, cffHinting);
  }

  static isFontCompatible(fontName: string, fontWeight: string, fontPosture: string): boolean {
    return false;
  }

  static isDeviceFontCompatible(fontName: string, fontWeight: string, fontPosture: string): boolean {
    return false;
  }

  /** @internal */
  __checkLocked(): boolean {
    if (this._locked) Error.throwError(IllegalOperationError, 2185);
    return false;
  }

  /** @internal Also while the description is locked. */
  __setCharacterId(characterId: uint, hash: string | null): void {
    this._characterId = characterId >>> 0;
    this._hash = hash;
  }
}
