import { defineConstants } from '../../kernel/constants';

/** The byte orders of data streams. */
export const Endian = defineConstants('flash.utils::Endian', {
  BIG_ENDIAN: 'bigEndian',
  LITTLE_ENDIAN: 'littleEndian',
});
