/** Events of desktop applications: windows, processes, files and their databases. */
import type { Rectangle } from '../../core/geom/Rectangle';
import type { InteractiveObject } from '../../display/InteractiveObject';
import type { Error } from '../../kernel/errors';
import { api, tag, version } from '../../kernel/metaTags';
import { object } from '../../kernel/propertyTypes';
import { defineEvent, inherited } from '../defineEvent';
import { Event } from '../Event';
import { MouseEvent } from '../input/MouseEvent';
import { ErrorEvent } from '../loading/ErrorEvent';

/**
 * The arguments after type, bubbles and cancelable fill these properties in the order of `own`, so
 * reordering the rows changes the constructor. When `isUserEvent` is omitted, its undefined
 * default is converted to Boolean and reads false. Having no `shows`, the event prints as a plain
 * Event.
 */
export const BrowserInvokeEvent = defineEvent('flash.events::BrowserInvokeEvent', Event, {
  own: [
    ['arguments', 'Array', undefined, 'm_arguments', 'readonly'],
    ['sandboxType', 'String', undefined, 'm_sandboxType', 'readonly'],
    ['securityDomain', 'String', undefined, 'm_securityDomain', 'readonly'],
    ['isHTTPS', 'Boolean', undefined, 'm_isHTTPS', 'readonly'],
    ['isUserEvent', 'Boolean', undefined, 'm_isUserEvent', 'readonly'],
  ],
  constants: { BROWSER_INVOKE: 'browserInvoke' },
});
/**
 * Value and type share one name, so an importer can both construct the class and annotate with it.
 */
export type BrowserInvokeEvent = InstanceType<typeof BrowserInvokeEvent>;

/**
 * `reason` comes last and reads 'standard' when only a directory and arguments are given. It has
 * an api tag of its own, apart from the one for the whole class.
 */
export const InvokeEvent = defineEvent('flash.events::InvokeEvent', Event, {
  own: [
    ['currentDirectory', 'flash.filesystem::File', null, 'm_dir', 'readonly'],
    ['arguments', 'Array', null, 'm_argv', 'readonly'],
    ['reason', 'String', 'standard', 'm_reason', 'readonly'],
  ],
  constants: { INVOKE: 'invoke' },
  tags: [api('661')],
  memberTags: { reason: [api('664')] },
});
export type InvokeEvent = InstanceType<typeof InvokeEvent>;

/**
 * `location` lacks the 'readonly' mark, so a listener may assign it. Both types use this class and
 * are told apart by `type` alone.
 */
export const LocationChangeEvent = defineEvent('flash.events::LocationChangeEvent', Event, {
  own: [['location', 'String', null, 'm_location']],
  shows: 'eventPhase location',
  constants: { LOCATION_CHANGE: 'locationChange', LOCATION_CHANGING: 'locationChanging' },
  tags: [api('669')],
});
export type LocationChangeEvent = InstanceType<typeof LocationChangeEvent>;

/**
 * MouseEvent already holds the properties marked `inherited`; they are listed because the
 * constructor takes them, in this order, around the three new ones. Unlike the other events here,
 * this one is cancelable unless the caller says otherwise.
 */
export const NativeDragEvent = defineEvent('flash.events::NativeDragEvent', MouseEvent, {
  cancelable: true,
  own: [
    ['localX', 'Number', NaN, inherited],
    ['localY', 'Number', NaN, inherited],
    ['relatedObject', object<InteractiveObject>('flash.display::InteractiveObject'), null, inherited],
    ['clipboard', 'flash.desktop::Clipboard', null],
    ['allowedActions', 'flash.desktop::NativeDragOptions', null],
    ['dropAction', 'String', null],
    ['controlKey', 'Boolean', false, inherited],
    ['altKey', 'Boolean', false, inherited],
    ['shiftKey', 'Boolean', false, inherited],
    ['commandKey', 'Boolean', false, inherited],
  ],
  // Receives the values of `own` in their order, then the event type, and returns what
  // MouseEvent's constructor takes after type, bubbles and cancelable. The two orders differ:
  // control is seventh here but tenth in the result.
  base: (x, y, related, clipboard, actions, drop, control, alt, shift, command, type) => {
    // The button counts as held for the whole drag except at its end: 'nativeDragOver' gives true,
    // 'nativeDragDrop' and 'nativeDragComplete' give false.
    const buttonDown = type !== 'nativeDragDrop' && type !== 'nativeDragComplete';
    // The fixed false is ctrlKey and the 0 is delta; control goes to controlKey instead. For x 1,
    // y 2, no related object, control and shift held, and type 'nativeDragOver', the result is 1,
    // 2, null, false, false, true, true, 0, false, true. The click count is left to MouseEvent's
    // default.
    return [x, y, related, false, alt, shift, buttonDown, 0, command, control];
  },
  shows:
    'localX localY stageX stageY relatedObject clipboard allowedActions dropAction controlKey altKey shiftKey commandKey',
  constants: {
    NATIVE_DRAG_ENTER: 'nativeDragEnter',
    NATIVE_DRAG_OVER: 'nativeDragOver',
    NATIVE_DRAG_DROP: 'nativeDragDrop',
    NATIVE_DRAG_EXIT: 'nativeDragExit',
    NATIVE_DRAG_START: 'nativeDragStart',
    NATIVE_DRAG_UPDATE: 'nativeDragUpdate',
    NATIVE_DRAG_COMPLETE: 'nativeDragComplete',
  },
});
export type NativeDragEvent = InstanceType<typeof NativeDragEvent>;

/**
 * NaN stands for an exit code that was not given, which keeps it distinct from a real code of 0.
 */
export const NativeProcessExitEvent = defineEvent('flash.events::NativeProcessExitEvent', Event, {
  own: [['exitCode', 'Number', NaN, '_exitCode']],
  shows: 'exitCode',
  constants: { EXIT: 'exit' },
});
export type NativeProcessExitEvent = InstanceType<typeof NativeProcessExitEvent>;

/**
 * Rectangle is imported as a type only, which leaves no import at run time; the class is named by
 * the string, and `object` adds the static type to it.
 */
export const NativeWindowBoundsEvent = defineEvent('flash.events::NativeWindowBoundsEvent', Event, {
  own: [
    ['beforeBounds', object<Rectangle>('flash.geom::Rectangle'), null, 'm_beforeBounds', 'readonly'],
    ['afterBounds', object<Rectangle>('flash.geom::Rectangle'), null, 'm_afterBounds', 'readonly'],
  ],
  shows: 'beforeBounds afterBounds',
  constants: { MOVING: 'moving', MOVE: 'move', RESIZING: 'resizing', RESIZE: 'resize' },
});
export type NativeWindowBoundsEvent = InstanceType<typeof NativeWindowBoundsEvent>;

/**
 * Bubbles by default, though an explicit constructor argument still decides. Omitted states are
 * empty strings and not null, so they print as "".
 */
export const NativeWindowDisplayStateEvent = defineEvent('flash.events::NativeWindowDisplayStateEvent', Event, {
  bubbles: true,
  own: [
    ['beforeDisplayState', 'String', '', 'm_beforeDisplayState', 'readonly'],
    ['afterDisplayState', 'String', '', 'm_afterDisplayState', 'readonly'],
  ],
  shows: 'beforeDisplayState afterDisplayState',
  constants: { DISPLAY_STATE_CHANGING: 'displayStateChanging', DISPLAY_STATE_CHANGE: 'displayStateChange' },
});
export type NativeWindowDisplayStateEvent = InstanceType<typeof NativeWindowDisplayStateEvent>;

/**
 * With `clones: false` a clone is a plain Event and has no `files`, so a listener must read the
 * list from the event it was given.
 */
export const FileListEvent = defineEvent('flash.events::FileListEvent', Event, {
  own: [['files', 'Array', null]],
  clones: false,
  constants: { DIRECTORY_LISTING: 'directoryListing', SELECT_MULTIPLE: 'selectMultiple' },
  tags: [api('661')],
  memberTags: { files: [tag('ArrayElementType', { '': 'flash.filesystem.File' })] },
});
export type FileListEvent = InstanceType<typeof FileListEvent>;

/**
 * Mounting and unmounting share this class. Both properties may be null, so check them before use.
 */
export const StorageVolumeChangeEvent = defineEvent('flash.events::StorageVolumeChangeEvent', Event, {
  own: [
    ['rootDirectory', 'flash.filesystem::File', null, '_rootDirectory', 'readonly'],
    ['storageVolume', 'flash.filesystem::StorageVolume', null, '_volume', 'readonly'],
  ],
  shows: 'rootDirectory storageVolume',
  constants: { STORAGE_VOLUME_MOUNT: 'storageVolumeMount', STORAGE_VOLUME_UNMOUNT: 'storageVolumeUnmount' },
  tags: [version('air2.0')],
});
export type StorageVolumeChangeEvent = InstanceType<typeof StorageVolumeChangeEvent>;

/**
 * Inherits text and error number from ErrorEvent but prints only `error`, because `shows` names
 * nothing else.
 */
export const SQLErrorEvent = defineEvent('flash.events::SQLErrorEvent', ErrorEvent, {
  own: [['error', object<Error>('flash.errors::SQLError'), null, '_error', 'readonly']],
  // Fills the inherited text and number from the error: message 'b' with number 1009 gives 'b' and
  // 1009. Without an error the empty list leaves ErrorEvent's defaults, "" and 0; reading
  // `message` from null would throw.
  base: (error: Error | null) => (error ? [error.message, error.errorID] : []),
  shows: 'error',
  constants: { ERROR: 'error' },
});
export type SQLErrorEvent = InstanceType<typeof SQLErrorEvent>;

/**
 * Adds type names but no properties. A clone still keeps this class, since `clones` is not
 * switched off.
 */
export const SQLEvent = defineEvent('flash.events::SQLEvent', Event, {
  constants: {
    ANALYZE: 'analyze',
    ATTACH: 'attach',
    BEGIN: 'begin',
    CANCEL: 'cancel',
    COMPACT: 'compact',
    CLOSE: 'close',
    COMMIT: 'commit',
    DEANALYZE: 'deanalyze',
    DETACH: 'detach',
    OPEN: 'open',
    REENCRYPT: 'reencrypt',
    ROLLBACK: 'rollback',
    RESULT: 'result',
    RELEASE_SAVEPOINT: 'releaseSavepoint',
    ROLLBACK_TO_SAVEPOINT: 'rollbackToSavepoint',
    SCHEMA: 'schema',
    SET_SAVEPOINT: 'setSavepoint',
  },
});
export type SQLEvent = InstanceType<typeof SQLEvent>;

/**
 * `rowID` is converted to a Number, so '1' reads as 1. The type tells which kind of change was
 * made to the row.
 */
export const SQLUpdateEvent = defineEvent('flash.events::SQLUpdateEvent', Event, {
  own: [
    ['table', 'String', null, '_table', 'readonly'],
    ['rowID', 'Number', 0, '_rowID', 'readonly'],
  ],
  constants: { UPDATE: 'update', INSERT: 'insert', DELETE: 'delete' },
});
export type SQLUpdateEvent = InstanceType<typeof SQLUpdateEvent>;
