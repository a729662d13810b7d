/*
 * Builds kernel texts and parses them into shaders for tests. Each part of the text has a default
 * that parses, so a test replaces just the part it is about.
 */
import { ByteArray } from '../../core/utils/ByteArray';
import { Shader } from './Shader';

interface Kernel {
  language?: string;
  header?: string;
  metadata?: string;
  declarations?: string;
  body?: string;
}

/** A kernel's text. Without anything it copies its first input. */
export function kernelText({
  language = 'languageVersion : 1.0;',
  header = 'kernel Copy',
  metadata = 'namespace : "thorns"; vendor : "Thornwatch"; version : 2;',
  declarations = 'input image4 src; output pixel4 dst;',
  body = 'void evaluatePixel() { dst = sampleNearest(src, outCoord()); }',
}: Kernel = {}): string {
  // Parts are pasted in unchecked, which lets a test pass broken ones.
  return `<${language}>\n${header} <${metadata}>\n{\n  ${declarations}\n  ${body}\n}\n`;
}

export function shaderOf(text: string): Shader {
  // The position is left at the end after writing. The parser sets it back to 0 itself.
  const code = new ByteArray();
  code.writeUTFBytes(text);
  return new Shader(code);
}
