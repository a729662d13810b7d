import { EventDispatcher } from '../events/EventDispatcher';

/** Being written: what takes input. */
export abstract class InteractiveObject extends EventDispatcher {}
