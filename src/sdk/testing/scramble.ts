import { unscramble, utf8Encode } from '../core/ByteUtils';

/** A text as the owner's servers send it. Done twice it is the text again. Works for plain letters. */
export const scramble = (text: string): string => unscramble(utf8Encode(text).buffer as ArrayBuffer);
