import { as3, definitionOf } from '../../kernel/class';
import { current } from '../../kernel/current';
import { Capabilities } from '../../system/Capabilities';
import { findOnPage, type HostSDK } from './HostSDK';

/** Finds the host's SDK when the game first asks for it. */
export class LibInit {
  static {
    as3(this, 'com.quillfenlab.__.utils::LibInit', { lazy: { lib: findSDK } });
  }

  /** Null on a page without an SDK. */
  declare static readonly lib: HostSDK | null;
}

function findSDK(): HostSDK | null {
  const found = findOnPage();
  // A page may publish the wrapper's classes under their short names.
  if (!found || found === definitionOf('com.quillfenlab::Quillfen')) return null;
  found.setDevelop(Capabilities.isDebugger, Capabilities.isDebugger);
  const root = current.stage?.__getBodyInternal();
  if (root) found.setRoot(root);
  return found;
}
