/** What a placed clip did on events, in the old scripting machine. The `variant` of these records is the movie's version. */
import { as3 } from '../../kernel/class';
import { actionList, printActions } from '../avm1/actionList';
import type { IAction } from '../avm1/IAction';
import { of, ui32, ui8 } from '../codecs';
import { record } from '../layout';
import { byte, listToEnd, reserved, sized, when } from '../parts';

/**
 * The keys of these three tables become properties of the flags. Each has to end in `Event`,
 * because printing cuts off that many letters without looking.
 */
const firstByte = {
  keyUpEvent: 0x80,
  keyDownEvent: 0x40,
  mouseUpEvent: 0x20,
  mouseDownEvent: 0x10,
  mouseMoveEvent: 0x08,
  unloadEvent: 0x04,
  enterFrameEvent: 0x02,
  loadEvent: 0x01,
} as const;
const secondByte = {
  dragOverEvent: 0x80,
  rollOutEvent: 0x40,
  rollOverEvent: 0x20,
  releaseOutsideEvent: 0x10,
  releaseEvent: 0x08,
  pressEvent: 0x04,
  initializeEvent: 0x02,
  dataEvent: 0x01,
} as const;
const thirdByte = { constructEvent: 0x04, keyPressEvent: 0x02, dragOutEvent: 0x01 } as const;
/**
 * Also sets the order in which events are printed: byte by byte, from the highest bit down.
 */
const names = Object.keys({ ...firstByte, ...secondByte, ...thirdByte });

/** From version 6 on the flags take four bytes. */
const hasLongFlags = (_: unknown, version: uint): boolean => version >= 6;

/**
 * The third table exists only in the long form, so a movie before version 6 cannot store
 * `keyPressEvent`, `dragOutEvent` or `constructEvent`.
 */
export class SWFClipEventFlags extends record([
  byte(firstByte),
  byte(secondByte),
  when(hasLongFlags, byte(thirdByte), reserved(0)),
]) {
  static {
    as3(this, 'flash.__native.format.swf.data::SWFClipEventFlags');
  }

  toString(): string {
    // Flags with `keyPressEvent` and `loadEvent` set are printed as `load,keypress`.
    return names
      .filter(name => (this as any)[name])
      .map(name => name.slice(0, -'Event'.length).toLowerCase())
      .join();
  }
}

/**
 * The event flags must come first, since they decide whether a key code follows. That code lies
 * inside the sized part, so the stored size counts it together with the actions.
 */
export class SWFClipActionRecord extends record([
  of(SWFClipEventFlags)('eventFlags'),
  sized(
    ui32,
    when(({ eventFlags }) => eventFlags.keyPressEvent, ui8('keyCode')),
    actionList,
  ),
]) {
  static {
    as3(this, 'flash.__native.format.swf.data::SWFClipActionRecord');
  }

  get actions(): IAction[] {
    return this._actions;
  }

  toString(indent: uint = 0, flags: uint = 0): string {
    const keyCode = this.keyCode > 0 ? `, KeyCode: ${this.keyCode}` : '';
    const actions = printActions(this, flags, { indent: indent + 2, bytecode: indent + 4 });
    return `ClipActionRecord (${this.eventFlags})${keyCode}${actions}`;
  }
}

/**
 * The last function writes the end of the list: flags without any event, as wide as those of a
 * record. Version 5 gets 2 zero bytes and version 6 gets 4; another width would shift whatever is
 * read next.
 */
export class SWFClipActions extends record([
  reserved(0, 0),
  of(SWFClipEventFlags)('eventFlags'),
  listToEnd(
    'records',
    (data, version) => data.readCLIPACTIONRECORD(version),
    (data, item: SWFClipActionRecord, version) => data.writeCLIPACTIONRECORD(item, version),
    (data, version) => (hasLongFlags(null, version) ? data.writeUI32(0) : data.writeUI16(0)),
  ),
]) {
  static {
    as3(this, 'flash.__native.format.swf.data::SWFClipActions');
  }

  toString(indent: uint = 0, flags: uint = 0): string {
    // `flags` is handed down untouched to the printing of the actions, while the indent grows by 2
    // at each level.
    const records = this.records.map(
      (item, index) => `\n${' '.repeat(indent + 2)}[${index}] ${item.toString(indent + 2, flags)}`,
    );
    return `ClipActions (${this.eventFlags}):${records.join('')}`;
  }
}
