/*
 * Adds a number for the deblocking filter to the settings of a LoaderContext.
 */
import { as3 } from '../kernel/class';
import type { ApplicationDomain } from './ApplicationDomain';
import { LoaderContext } from './LoaderContext';
import type { SecurityDomain } from './SecurityDomain';

export class JPEGLoaderContext extends LoaderContext {
  static {
    as3(this, 'flash.system::JPEGLoaderContext');
  }

  deblockingFilter: number;

  constructor(
    deblockingFilter: number = 0,
    checkPolicyFile: boolean = false,
    applicationDomain: ApplicationDomain | null = null,
    securityDomain: SecurityDomain | null = null,
  ) {
    super(checkPolicyFile, applicationDomain, securityDomain);
    // The unary plus stores a number even when a script passes something else: "0.5" becomes 0.5
    // and null becomes 0.
    this.deblockingFilter = +deblockingFilter;
  }
}
