/*
 * Declares the members of an extension context by name and type, then gives
 * `createExtensionContext` a body of its own. That body ends in an error whatever id it gets.
 */
import { EventDispatcher } from '../events/EventDispatcher';
import { hidden } from '../kernel/class';
import { ArgumentError, Error } from '../kernel/errors';
import { api, native, sends } from '../kernel/metaTags';
import { defineSurface } from '../kernel/surface';
import { as } from '../kernel/types';

/** Native extensions. There are none here. */
export const ExtensionContext = defineSurface(
  'flash.external::ExtensionContext',
  EventDispatcher,
  {
    missing: { actionScriptData: 'Object', call: ['Object', 'String', '...'], dispose: ['void'] },
    static: {
      missing: {
        createExtensionContext: ['flash.external::ExtensionContext', 'String', 'String'],
        getExtensionDirectory: ['flash.filesystem::File', 'String'],
      },
    },
  },
  {
    final: true,
    meta: [api('669'), native('ExtensionContextObject', 'ExtensionContextClass'), sends('status', 'StatusEvent')],
  },
);
hidden(ExtensionContext, 'createExtensionContext', (extensionID: string, contextType: string): never => {
  // A null id becomes ArgumentError 2004, which names the parameter. Any text goes on to the error
  // below, and `contextType` is not looked at. `Error` is the kernel's class here, not the global
  // one.
  if (as(extensionID, String) === null) Error.throwError(ArgumentError, 2004, 'extensionID');
  throw new Error(`There is no native extension "${extensionID}" here.`);
});
