/*
 * Declares the base class of the page loader: Sprite plus a table of members, each given as a type
 * or as a signature. In a signature the result comes first and the parameters follow. HTMLLoader
 * extends the class, calls the hooks from its event handlers and registers others as listeners by
 * name, so names and parameter order here must agree with its calls.
 */
import { Sprite } from '../../display/Sprite';
import { surface } from '../../kernel/surface';

/**
 * HTMLLoader fills these from placeOf, which rounds both points to whole numbers. Without "as
 * const" the list would widen to string[] and lose its length and order.
 */
const place = ['int', 'int', 'int', 'int'] as const;
/**
 * Filled from keysOf, which passes false for the command key when the event is a keyboard event.
 */
const keys = ['Boolean', 'Boolean', 'Boolean', 'Boolean'] as const;
/**
 * Such handlers return nothing, so they can affect an event only through the event object itself.
 */
const mouseListener = ['void', 'flash.events::MouseEvent'] as const;
const listener = ['void', 'flash.events::Event'] as const;
/**
 * HTMLLoader starts these through timers. Its onLocationChangeTimer isn't in the table, because
 * the loader implements that one.
 */
const timerListener = ['void', 'flash.events::TimerEvent'] as const;
/**
 * Nine parameters: four places, four keys and the clipboard. As the result is void, the page's
 * answer travels back in the clipboard, where HTMLLoader reads propagationStopped and, on enter
 * and over, dropEffect.
 */
const dragTarget = ['void', ...place, ...keys, 'flash.desktop::JSClipboard'] as const;

/**
 * What shows pages and answers their scripts. Pages of a browser have no such engine for the movies in them: whoever brings one
 * implements these. Places come as x and y in the loader and on the screen, keys as shift, control, alt and command.
 */
const engine = {
  initHTMLEngine: ['void', 'flash.display::Sprite'],
  nativeWindowGlobalToScreen: ['flash.geom::Point', 'flash.geom::Point'],
  nativeOnMouseMove: ['Boolean', ...place, ...keys, 'Boolean'],
  nativeOnMouseWheel: ['Boolean', ...place, 'int', 'int', ...keys],
  nativeOnMouseDown: ['Boolean', ...place, 'uint', 'uint', ...keys],
  nativeOnMouseUp: ['Boolean', ...place, 'uint', 'uint', ...keys],
  nativeOnKeyDown: ['Boolean', 'uint', 'uint', ...keys, 'Boolean'],
  nativeOnKeyUp: ['Boolean', 'uint', 'uint', ...keys],
  nativeOnContextMenu: ['void', ...place, 'int', 'int', 'int', 'int'],
  nativeFocusIn: ['void', 'String'],
  nativeFocusOut: ['void'],
  nativeSetIsRootContentHtml: ['void', 'Boolean'],
  nativeOnNativeDragEnter: dragTarget,
  nativeOnNativeDragOver: dragTarget,
  nativeOnNativeDragDrop: dragTarget,
  nativeOnNativeDragExit: dragTarget,
  nativeOnNativeDragStart: ['void', ...place, ...keys],
  nativeOnNativeDragUpdate: ['void', ...place, ...keys],
  nativeOnNativeDragComplete: ['void', ...place, ...keys, 'String'],
  onLeftMouseDown: mouseListener,
  onLeftMouseUp: mouseListener,
  onMiddleMouseDown: mouseListener,
  onMiddleMouseUp: mouseListener,
  onRightMouseDown: mouseListener,
  onRightMouseUp: mouseListener,
  onMouseOut: mouseListener,
  onKeyFocusChange: ['void', 'flash.events::FocusEvent'],
  onCopy: listener,
  onCut: listener,
  onPaste: listener,
  onSelectAll: listener,
  onTextInput: ['void', 'flash.events::TextEvent'],
  onPaintTimer: timerListener,
  onPDFErrorTimer: timerListener,
  onHTMLBoundsChangeTimer: timerListener,
  onCompleteTimer: timerListener,
  onActivePopupWindowDismissTimer: timerListener,
  onResizeRootContent: listener,
  onWindowActivateOrDeactivate: listener,
  windowOnClose: listener,
  onDeactivate: listener,
  stageMouseDown: mouseListener,
  menuItemSelectHandler: listener,
  getFocusIfNeeded: ['void'],
  doDrag: ['void', '*', '*', '*', '*'],
  m_nativeWindow: 'readonly flash.display::NativeWindow',
  m_htmlContextMenuItems: 'Array',
  isAIR27orGreater: 'readonly Boolean',
} as const;

/**
 * HTMLHost copies seven of the members under "missing" from an opener to its new loader by name,
 * so renaming one means changing its list too. The loader's constructor calls initHTMLEngine
 * before it sets paintsDefaultBackground.
 */
export const HTMLEngine = surface(Sprite, {
  missing: {
    location: 'readonly String',
    htmlHost: 'flash.html::HTMLHost',
    paintsDefaultBackground: 'Boolean',
    userAgent: 'String',
    runtimeApplicationDomain: 'flash.system::ApplicationDomain',
    placeLoadStringContentInApplicationSandbox: 'Boolean',
    manageCookies: 'Boolean',
    useCache: 'Boolean',
    cacheResponse: 'Boolean',
    authenticate: 'Boolean',
    window: 'readonly Object',
    loadString: ['void', 'String'],
  },
  hooks: engine,
  static: { accessors: { isSupported: 'readonly Boolean' } },
});
