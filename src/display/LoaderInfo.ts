import { EventDispatcher } from '../events/EventDispatcher';

/** Being written: what is known about a loaded movie or picture. */
export class LoaderInfo extends EventDispatcher {}
