import { definitionOf } from '../kernel/class';
import { Error, SecurityError } from '../kernel/errors';

/** Some members are for applications only. By the sandbox that content sees, it is always one. */
export function requireApplication(): void {
  const Security = definitionOf<{ sandboxType: string }>('flash.system::Security');
  if (Security && Security.sandboxType !== 'application') Error.throwError(SecurityError, 3205);
}
