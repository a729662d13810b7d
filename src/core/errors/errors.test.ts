/*
 * Checks the defaults, ids and printed forms of several error classes, and that `ErrorManager`
 * throws rather than returns.
 */
import { expect, test } from 'vitest';
import { Error } from '../../kernel/errors';
import { EOFError } from './EOFError';
import { ErrorManager } from './ErrorManager';
import { IOError } from './IOError';
import { PermissionError } from './PermissionError';
import { SQLError } from './SQLError';

test('errors carry their id and print as ActionScript has it', () => {
  // A class without a name of its own reports the inherited `Error`.
  expect(new EOFError()).toMatchObject({ message: '', errorID: 0, name: 'Error' });
  expect(new IOError('bad', 2058)).toMatchObject({ message: 'bad', errorID: 2058 });
  expect(String(new PermissionError('abc', 5))).toBe("PermissionError: 'abc'");
  // Only the operation is given, so the detail id stays at -1 and is missing from the printed
  // text.
  const plain = new SQLError('open');
  expect(plain).toMatchObject({ details: '', detailID: -1, detailArguments: [], operation: 'open' });
  expect(String(plain)).toBe("SQLError: '', details:'', operation:'open'");
  expect(String(new SQLError('open', 'locked', 'no', 3115, 5))).toBe(
    "SQLError: 'no', details:'locked', operation:'open', detailID:'5'",
  );
  expect(() => ErrorManager.rangeError('The supplied index is out of bounds.', 2006)).toThrow(Error);
});
