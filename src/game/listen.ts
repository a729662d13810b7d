import type { EventDispatcher } from '../events/EventDispatcher';
import { bindTo, type Fn } from '../kernel/class';

/**
 * Listens with a method of `owner`, for as long as that lives: `listen(this.btn_close, MouseEvent.CLICK, this, this.closeClick)`.
 * Handlers are private; in brackets they can be handed on all the same, and the compiler still knows their names.
 */
export function listen(target: EventDispatcher, type: string, owner: object, handler: Fn): void {
  target.addEventListener(type, bindTo(owner, handler), false, 0, true);
}

export function unlisten(target: EventDispatcher, type: string, owner: object, handler: Fn): void {
  target.removeEventListener(type, bindTo(owner, handler));
}
