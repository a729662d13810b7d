import { Error, SecurityError } from '../kernel/errors';
import { Security } from './Security';

/** Some members are for applications only. By the sandbox that content sees, it is always one. */
export function requireApplication(): void {
  if (Security.sandboxType !== Security.APPLICATION) Error.throwError(SecurityError, 3205);
}
