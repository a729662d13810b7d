/** For tests that drive an application from outside. Records keep what they are given; nothing is driven or captured. */
import { defineEvent } from '../events/defineEvent';
import { Event } from '../events/Event';
import { EventDispatcher } from '../events/EventDispatcher';
import { as3 } from '../kernel/class';
import { defineRecord } from '../kernel/defineRecord';
import { defineSurface, surface } from '../kernel/surface';
import { strict } from '../kernel/types';

/**
 * The base of the mouse and keyboard records below. Each field is given as its name, its type and
 * its default.
 */
export const AutomationAction = defineRecord('flash.automation::AutomationAction', Object, [['type', 'String', '']]);

/**
 * The constant above is only a value. This alias lets the same name serve as a type too, as in the
 * parameter of `generateAction`.
 */
export type AutomationAction = InstanceType<typeof AutomationAction>;

/**
 * Inherits `type` and adds a position and a wheel delta, all 0 unless given.
 */
export const MouseAutomationAction = defineRecord(
  'flash.automation::MouseAutomationAction',
  AutomationAction,
  [
    ['stageX', 'Number', 0],
    ['stageY', 'Number', 0],
    ['delta', 'int', 0],
  ],
  {
    constants: {
      MOUSE_DOWN: 'mouseDown',
      MOUSE_MOVE: 'mouseMove',
      MOUSE_UP: 'mouseUp',
      MOUSE_WHEEL: 'mouseWheel',
      MIDDLE_MOUSE_DOWN: 'middleMouseDown',
      MIDDLE_MOUSE_UP: 'middleMouseUp',
      RIGHT_MOUSE_DOWN: 'rightMouseDown',
      RIGHT_MOUSE_UP: 'rightMouseUp',
    },
  },
);

export const KeyboardAutomationAction = defineRecord(
  'flash.automation::KeyboardAutomationAction',
  AutomationAction,
  [['keyCode', 'uint', 0]],
  { constants: { KEY_DOWN: 'keyDown', KEY_UP: 'keyUp' } },
);

export class ActionGenerator extends surface(Object, { missing: { generateActions: ['void', 'Array'] } }) {
  static {
    as3(this, 'flash.automation::ActionGenerator');
  }

  generateAction(action: AutomationAction): void {
    // A single action is sent as a list of one, so it takes the same way as a call of
    // `generateActions`, which the surface lists as missing. `strict` refuses objects of other
    // classes but lets null through into the list.
    const actions = [strict(action, AutomationAction)];
    this.generateActions(actions);
  }
}

/**
 * Both are static texts; scripts can set only `deviceConfiguration`.
 */
export const Configuration = defineSurface('flash.automation::Configuration', Object, {
  static: { empty: { testAutomationConfiguration: 'readonly String', deviceConfiguration: 'String' } },
});

/**
 * The methods that would capture are listed as missing, while the settings are listed as empty
 * properties. As an EventDispatcher it also takes listeners.
 */
export const StageCapture = defineSurface(
  'flash.automation::StageCapture',
  EventDispatcher,
  {
    missing: {
      capture: ['void', 'String'],
      cancel: ['void'],
      captureBitmapData: ['flash.display::BitmapData'],
    },
    empty: {
      fileNameBase: 'String',
      clipRect: 'flash.geom::Rectangle',
      captureSource: 'String',
      capturePTS: 'Boolean',
    },
  },
  {
    constants: {
      CURRENT: 'current',
      NEXT: 'next',
      MULTIPLE: 'multiple',
      RASTER: 'raster',
      STAGE: 'stage',
      SCREEN: 'screen',
    },
  },
);

/**
 * Each row gives a property's name, type, default and backing field, and makes it read-only.
 * `shows` leaves out `pts`.
 */
export const StageCaptureEvent = defineEvent('flash.automation::StageCaptureEvent', Event, {
  own: [
    ['url', 'String', '', '_url', 'readonly'],
    ['checksum', 'uint', 0, '_checksum', 'readonly'],
    ['pts', 'Number', 0, '_pts', 'readonly'],
  ],
  shows: 'eventPhase url checksum',
  constants: { CAPTURE: 'capture' },
});
