import { EventDispatcher } from '../events/EventDispatcher';
import { api, native, sends } from '../kernel/metaTags';
import { defineSurface } from '../kernel/surface';

/** Keeps nothing: there are no texts of the platform. */
export const StageTextInitOptions = defineSurface(
  'flash.text::StageTextInitOptions',
  Object,
  { empty: { multiline: 'Boolean' } },
  { meta: [api('675'), native('StageTextInitOptionsObject', 'StageTextInitOptionsClass')] },
);

/** Begins with the platform's view, which there is none of: so the constructor fails. */
class PlatformText extends EventDispatcher {
  constructor() {
    super();
    (this as unknown as { init(): void }).init();
  }
}

/** A text field of the platform over the stage, as applications have it. Here players write into a `TextField`. */
export const StageText = defineSurface(
  'flash.text::StageText',
  PlatformText,
  {
    empty: {
      editable: 'Boolean',
      text: 'String',
      clearButtonMode: 'writeonly String',
      fontFamily: 'String',
      fontSize: 'int',
      color: 'uint',
      fontWeight: 'String',
      fontPosture: 'String',
      displayAsPassword: 'Boolean',
      maxChars: 'int',
      multiline: 'readonly Boolean',
      restrict: 'String',
      returnKeyLabel: 'String',
      textAlign: 'String',
      softKeyboardType: 'String',
      autoCapitalize: 'String',
      autoCorrect: 'Boolean',
      locale: 'String',
      selectionActiveIndex: 'readonly int',
      selectionAnchorIndex: 'readonly int',
      stage: 'flash.display::Stage',
      viewPort: 'flash.geom::Rectangle',
      visible: 'Boolean',
    },
    missing: {
      init: ['void', 'flash.text::StageTextInitOptions'],
      assignFocus: ['void'],
      selectRange: ['void', 'int', 'int'],
      drawViewPortToBitmapData: ['void', 'flash.display::BitmapData'],
      dispose: ['void'],
    },
  },
  {
    final: true,
    meta: [
      api('675'),
      native('StageTextObject', 'StageTextClass', { construct: 'check' }),
      sends('complete', 'Event'),
      sends('keyUp', 'KeyboardEvent'),
      sends('keyDown', 'KeyboardEvent'),
      sends('softKeyboardDeactivate', 'SoftKeyboardEvent'),
      sends('softKeyboardActivate', 'SoftKeyboardEvent'),
      sends('softKeyboardActivating', 'SoftKeyboardEvent'),
      sends('focusOut', 'FocusEvent'),
      sends('focusIn', 'FocusEvent'),
      sends('change', 'Event'),
    ],
    memberMeta: { clearButtonMode: [api('717')] },
  },
);
export type StageText = InstanceType<typeof StageText>;
