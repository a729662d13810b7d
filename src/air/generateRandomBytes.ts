import { register } from '../kernel/class';

/** Content is given none. */
export const generateRandomBytes = (count: uint): null => null;
register(generateRandomBytes, 'flash.crypto::generateRandomBytes');
