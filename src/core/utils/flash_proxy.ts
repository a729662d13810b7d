import { register } from '../../kernel/class';
import { Namespace } from '../xml/Namespace';

/** The namespace of the operations that `Proxy` has for its subclasses. */
export const flash_proxy = new Namespace('http://www.adobe.com/2006/actionscript/flash/proxy');

register(flash_proxy, 'flash.utils::flash_proxy');
