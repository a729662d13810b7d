/** ActionScript's typed vectors. */
import { bindTo, type Closure, type Fn } from '../../kernel/class';
import { is, strict } from '../../kernel/types';
import type { BitmapData } from '../../render2d/bitmap/BitmapData';
import type { Vector3D } from '../geom/Vector3D';
import { defineVector, type Vector } from './defineVector';

export type { Vector };

/**
 * The bit operation cuts off the fraction and wraps to 32 bits with a sign: 3.7 becomes 3,
 * 4294967295 becomes -1, and undefined or NaN becomes 0.
 */
export const VectorInt = defineVector<int>('__AS3__.vec::Vector$int', {
  coerce: value => (value as number) | 0,
  empty: 0,
});
/**
 * The unsigned shift wraps into 0 to 4294967295, so -1 becomes 4294967295 where VectorInt keeps it
 * as -1.
 */
export const VectorUint = defineVector<uint>('__AS3__.vec::Vector$uint', {
  coerce: value => (value as number) >>> 0,
  empty: 0,
});
/**
 * Fractions survive here. Undefined turns into NaN, not into the 0 that the integer vectors make
 * of it, while null turns into 0.
 */
export const VectorNumber = defineVector<number>('__AS3__.vec::Vector$Number', { coerce: Number, empty: 0 });
/**
 * Null and undefined both become null. Without that test String would make the texts "null" and
 * "undefined" of them.
 */
export const VectorString = defineVector<string | null>('__AS3__.vec::Vector$String', {
  coerce: value => (value === null || value === undefined ? null : String(value)),
});
/**
 * The two conversions differ on purpose of type: coerce keeps the text "0", because it loosely
 * equals 0, while insert makes true of it, as of any text that is not empty. A 2 becomes true
 * either way.
 */
export const VectorBoolean = defineVector<boolean>('__AS3__.vec::Vector$Boolean', {
  // What equals 1 or 0 stays as it is, be it a number or a text.
  coerce: value => (value == 1 || value == 0 ? value : !!value) as boolean,
  insert: Boolean,
  empty: false,
});
/**
 * A plain function is bound to the receiver, so a later call finds its `this`. One that already
 * has a BoundThis keeps it, and null passes through as it is.
 */
export const VectorFunction = defineVector<Fn | null>('__AS3__.vec::Vector$Function', {
  coerce: (value, receiver) =>
    is(value, Function) && !(value as Partial<Closure>).BoundThis ? bindTo(receiver, value) : (value as Fn | null),
  // No receiver is at hand here, so a plain function stays unbound on this path.
  insert: value => value as Fn | null,
});
/**
 * Only coerce runs the value through the check against Object; insert takes it unchanged.
 */
export const VectorObject = defineVector<any>('__AS3__.vec::Vector$Object', {
  coerce: value => strict(value, Object),
  insert: value => value,
});

/**
 * From here on only a name is given, so the defaults of defineVector decide how elements are
 * converted and what fills a gap.
 */
export const VectorContentElement = defineVector('__AS3__.vec::Vector$flash_DOT_text_DOT_engine_DOT_ContentElement');
export const VectorBitmapData = defineVector<BitmapData | null>('__AS3__.vec::Vector$flash_DOT_display_DOT_BitmapData');
export const VectorCompositionAttributeRange = defineVector(
  '__AS3__.vec::Vector$flash_DOT_text_DOT_ime_DOT_CompositionAttributeRange',
);
export const VectorTabStop = defineVector('__AS3__.vec::Vector$flash_DOT_text_DOT_engine_DOT_TabStop');
export const VectorTextLineMirrorRegion = defineVector(
  '__AS3__.vec::Vector$flash_DOT_text_DOT_engine_DOT_TextLineMirrorRegion',
);
export const VectorWorker = defineVector('__AS3__.vec::Vector$flash_DOT_system_DOT_Worker');
export const VectorScriptMember = defineVector('__AS3__.vec::Vector$flash_DOT_sampler_DOT_ScriptMember');
export const VectorNetStream = defineVector('__AS3__.vec::Vector$flash_DOT_net_DOT_NetStream');
export const VectorNetworkInterface = defineVector('__AS3__.vec::Vector$flash_DOT_net_DOT_NetworkInterface');
export const VectorInterfaceAddress = defineVector('__AS3__.vec::Vector$flash_DOT_net_DOT_InterfaceAddress');
/**
 * Vector3D, like BitmapData above, is imported as a type only. The import vanishes at run time, so
 * this module does not load the class.
 */
export const VectorVector3D = defineVector<Vector3D | null>('__AS3__.vec::Vector$flash_DOT_geom_DOT_Vector3D');
export const VectorStorageVolume = defineVector('__AS3__.vec::Vector$flash_DOT_filesystem_DOT_StorageVolume');
export const VectorIGraphicsData = defineVector('__AS3__.vec::Vector$flash_DOT_display_DOT_IGraphicsData');
export const VectorNativeWindow = defineVector('__AS3__.vec::Vector$flash_DOT_display_DOT_NativeWindow');
export const VectorStageWebView = defineVector('__AS3__.vec::Vector$flash_DOT_media_DOT_StageWebView');
export const VectorStage3D = defineVector('__AS3__.vec::Vector$flash_DOT_display_DOT_Stage3D');
export const VectorMacFilePromiseWrapper = defineVector(
  '__AS3__.vec::Vector$flash_DOT_desktop_DOT_MacFilePromiseWrapper',
);
export const VectorVectorNumber = defineVector<Vector<number> | null>('__AS3__.vec::Vector$Vector$Number');
