/*
 * Defines the event of context menus, which carries the object under the pointer and the owner of
 * the menu.
 */
import type { InteractiveObject } from '../../display/InteractiveObject';
import { object } from '../../kernel/propertyTypes';
import { defineEvent } from '../defineEvent';
import { Event } from '../Event';

/**
 * `isMouseTargetInaccessible` stands apart from the two properties in `own`, and `shows` leaves it
 * out of the text.
 */
export const ContextMenuEvent = defineEvent('flash.events::ContextMenuEvent', Event, {
  own: [
    ['mouseTarget', object<InteractiveObject>('flash.display::InteractiveObject'), null],
    ['contextMenuOwner', object<InteractiveObject>('flash.display::InteractiveObject'), null],
  ],
  more: [['isMouseTargetInaccessible', 'Boolean', false]],
  shows: 'eventPhase mouseTarget contextMenuOwner',
  constants: { MENU_ITEM_SELECT: 'menuItemSelect', MENU_SELECT: 'menuSelect' },
});
export type ContextMenuEvent = InstanceType<typeof ContextMenuEvent>;
