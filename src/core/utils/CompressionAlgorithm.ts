/*
 * Registers the string names of three compression formats for scripts to use.
 */
import { defineConstants } from '../../kernel/constants';

export const CompressionAlgorithm = defineConstants('flash.utils::CompressionAlgorithm', {
  DEFLATE: 'deflate',
  LZMA: 'lzma',
  ZLIB: 'zlib',
});
