import { as3 } from '../kernel/class';

/** Exists for scripts that name it: everything here runs in one. */
export class SecurityDomain {
  static {
    as3(this, 'flash.system::SecurityDomain', { lazy: { currentDomain: () => new SecurityDomain() } });
  }

  declare static readonly currentDomain: SecurityDomain;
}
