/*
 * Keeps the settings for a load in plain fields. The constructor takes three of them, and the
 * others start with defaults that a script can change afterwards.
 */
import type { DisplayObjectContainer } from '../display/DisplayObjectContainer';
import { as3 } from '../kernel/class';
import { strict } from '../kernel/types';
import { ApplicationDomain } from './ApplicationDomain';
import { SecurityDomain } from './SecurityDomain';

/** How something is loaded. Only the domain, in which a movie finds its classes, makes a difference. */
export class LoaderContext {
  static {
    as3(this, 'flash.system::LoaderContext');
  }

  allowCodeImport: boolean = true;
  allowLoadBytesCodeExecution: boolean = true;
  applicationDomain: ApplicationDomain | null;
  checkPolicyFile: boolean;
  imageDecodingPolicy: string | null = null;
  parameters: object | null = null;
  requestedContentParent: DisplayObjectContainer | null = null;
  securityDomain: SecurityDomain | null;

  constructor(
    checkPolicyFile: boolean = false,
    applicationDomain: ApplicationDomain | null = null,
    securityDomain: SecurityDomain | null = null,
  ) {
    this.checkPolicyFile = !!checkPolicyFile;
    // `strict` checks at run time what the types only promise to the compiler. Null is allowed and
    // stays null, while an object of another class is refused with an error.
    this.applicationDomain = strict(applicationDomain, ApplicationDomain);
    this.securityDomain = strict(securityDomain, SecurityDomain);
  }
}
