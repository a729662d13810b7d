import { EventDispatcher } from '../../events/EventDispatcher';
import { surface } from '../../kernel/surface';

const windows = '__AS3__.vec::Vector$flash_DOT_display_DOT_NativeWindow';
const window = 'flash.display::NativeWindow';

/**
 * What a desktop does for its windows. A page has no desktop: whoever brings one implements these.
 *
 * Lists of windows begin with the one in front. `_findWindowWithHighestZ` answers the frontmost window of the part of the tree, below
 * the common owner, that a window belongs to, `_findWindowWithLowestZ` the one at its back.
 */
export const WindowLayer = surface(EventDispatcher, {
  missing: {
    closed: 'readonly Boolean',
    displayState: 'readonly String',
    stage: 'readonly flash.display::Stage',
    alwaysInFront: 'Boolean',
    title: 'String',
    transparent: 'readonly Boolean',
    visible: 'Boolean',
    minSize: 'flash.geom::Point',
    orderToFront: ['Boolean'],
    orderToBack: ['Boolean'],
    globalToScreen: ['flash.geom::Point', 'flash.geom::Point'],
    close: ['void'],
  },
  hooks: {
    _init: ['void', 'flash.display::NativeWindowInitOptions', 'Boolean'],
    _bounds: 'flash.geom::Rectangle',
    _x: 'Number',
    _y: 'Number',
    _width: 'Number',
    _height: 'Number',
    _minimize: ['void'],
    _maximize: ['void'],
    _restore: ['void'],
    _activate: ['void'],
    _isDisplayed: ['Boolean'],
    _ownerChainIsDisplayed: ['Boolean'],
    actualVisibility: ['Boolean'],
    _getOwnedWindowsInFrontToBackZOrder: [windows, window, 'flash.utils::Dictionary?'],
    _buildZOrderInfoDictionary: ['flash.utils::Dictionary'],
    _listDisplayedWindowsInFrontToBackZOrder: [windows],
    _findCommonOwner: [window, window, window],
    _findWindowWithHighestZ: [window, window, window],
    _findWindowWithLowestZ: [window, window, window],
    _getSubtreeInFrontToBackZOrder: [windows, window, window],
    _orderInFrontOf: ['Boolean', window],
    _orderInBackOf: ['Boolean', window],
    _orderToFront: ['void'],
    _orderToBack: ['void'],
    closedOwnerWindow: ['void', 'flash.events::Event'],
    displayStateChangeForOwnedWindow: ['void', 'flash.events::NativeWindowDisplayStateEvent'],
  },
  static: { accessors: { isSupported: 'readonly Boolean' } },
});
