/**
 * What the stage uses of parts that are built on the display tree, or that a page may lack. They are found by their names
 * when they are needed; where one is missing, its service is left out.
 */
import type { EventDispatcher } from '../../events/EventDispatcher';
import { definitionOf, type Class } from '../../kernel/class';
import type { DomKeyboardEvent } from '../../kernel/dom';
import type { SWF } from '../../swf/SWF';
import type { InteractiveObject } from '../InteractiveObject';

/** The hidden text input that brings up a phone's keyboard. */
export interface NativeKeyboard extends EventDispatcher {
  isFocused(): boolean;
  show(): void;
  hide(): void;
  /** Follows the object that has the focus. */
  __updateTransform(): void;
}

/** What the on-screen keyboard dispatches: a key with the page's event, or a text. */
export interface NativeKeyboardEvent {
  type: string;
  _base: DomKeyboardEvent;
  _text: string;
}

/** An overlay of the host services, in CSS pixels. */
interface Overlay {
  readonly body: HTMLElement;
  setViewport(x: number, y: number, width: number, height: number): void;
}

export interface SettingsPanel extends Overlay {
  close(animate: boolean): void;
  /** 1 for a switch that is on. */
  getSavedState(button: string): int;
}

export interface FrameStatistics extends Overlay {
  visible: boolean;
  setFrameRate(rate: number): void;
  frame(count: int, logicMs: number, prepareMs: number, renderMs: number): void;
  draw(images: int, batches: int, singles: int): void;
}

const find = <T>(qualifiedName: string): T | undefined => definitionOf(qualifiedName) as T | undefined;

export const neighbours = {
  get NativeKeyboard() {
    return find<{ getInstance(): NativeKeyboard | null }>('flash.__native.text::NativeKeyboard');
  },
  get SettingsPanel() {
    return find<new (settings: object) => SettingsPanel>('asc.panel.DUZOvezi');
  },
  get FrameStatistics() {
    return find<new (settings: object) => FrameStatistics>('asc.stats.VUVIvivi');
  },
  get Sound() {
    return find<{ __isSuspended(): boolean }>('flash.media::Sound');
  },
  get SoundMixer() {
    return find<{ __setMute(isMuted: boolean): void }>('flash.media::SoundMixer');
  },
  get ExternalInterface() {
    return find<{ objectID: string }>('flash.external::ExternalInterface');
  },
  get SWF() {
    return find<typeof SWF>('flash.__native.format.swf::SWF');
  },
  get MagicDebug() {
    return find<{ enabled: boolean }>('flash.__native.utils::MagicDebug');
  },
  /** The host's SDK on the page. */
  get sdk() {
    return find<{ disableOrientationChange?: int }>('Quillfen');
  },
};

/** Tests for a class that may not be loaded; then nothing is of it. */
function classTest<T>(qualifiedName: string): (value: object | null) => value is T & object {
  let cls: Class<T> | undefined;
  return (value): value is T & object => {
    cls ??= find<Class<T>>(qualifiedName);
    return cls !== undefined && value instanceof cls;
  };
}

interface TextField extends InteractiveObject {
  /** "input" where the player can write. */
  _type: string;
  /** 1 for the text beam, 2 over a link. */
  _cursorType: int;
}
export const isTextField = classTest<TextField>('flash.text::TextField');
