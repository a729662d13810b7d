/** Fonts for tests that measure or draw texts. */
import sansBoldItalic from '../../../art/fonts/sans-bold-italic.ttf?bytes';
import sansBold from '../../../art/fonts/sans-bold.ttf?bytes';
import sansItalic from '../../../art/fonts/sans-italic.ttf?bytes';
import sans from '../../../art/fonts/sans.ttf?bytes';
import { codecReady } from '../../kernel/codec/start';
import { Font } from '../Font';
import { FontManager } from '../FontManager';

const deviceFonts = {
  'device|boldItalic::Segoe UI Bold Italic': sansBoldItalic,
  'device|bold::Segoe UI Bold': sansBold,
  'device|italic::Segoe UI Italic': sansItalic,
  'device|regular::Segoe UI Regular': sans,
};

/** Registers a face under a key of the application's fonts, unless it is there. */
export function addFont(key: string, file: Uint8Array<ArrayBuffer>): void {
  const font = Font.__registerTranspiled(key);
  if (font) FontManager.loadFont(font, file);
}

/** The faces that stand for the device's fonts. */
export async function loadDeviceFonts(): Promise<void> {
  await codecReady();
  for (const [key, file] of Object.entries(deviceFonts)) addFont(key, file());
}

/** Glyphs are drawn anew: each drawing context has its own pictures of them. */
export function forgetGlyphs(): void {
  for (const atlas of FontManager._atlases.splice(0)) atlas.dispose();
}
