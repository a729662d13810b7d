import { register } from '../../kernel/class';
import { CONTINUATIONS, LETTERS } from './nameCharacters';

const NAME = new RegExp(`^[_${LETTERS}][-._${LETTERS}${CONTINUATIONS}]*$`);

/** True for the names that an element can have without a prefix. */
export function isXMLName(value?: unknown): boolean {
  return value !== null && value !== undefined && NAME.test(String(value));
}
register(isXMLName, 'isXMLName');
