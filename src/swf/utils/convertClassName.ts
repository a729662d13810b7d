/*
 * Translates the qualified name of an instance class into a public one, by cutting off the package
 * and looking up the rest in a table. Several instance classes may share one public class.
 */
import { register } from '../../kernel/class';

const home = 'flash.__native.format.swf.instance::';

const publicNames: ReadonlyMap<string, string> = new Map([
  ['Bitmap', 'flash.display::Bitmap'],
  ['BitmapAsset', 'flash.display::Bitmap'],
  ['BitmapData', 'flash.display::BitmapData'],
  ['Shape', 'flash.display::Shape'],
  ['MorphShape', 'flash.display::MorphShape'],
  ['Sprite', 'flash.display::Sprite'],
  ['SpriteAsset', 'flash.display::Sprite'],
  ['MovieClip', 'flash.display::MovieClip'],
  ['SimpleButton', 'flash.display::SimpleButton'],
  ['StaticText', 'flash.text::StaticText'],
  ['DynamicText', 'flash.text::TextField'],
  ['Font', 'flash.text::Font'],
  ['Sound', 'flash.media::Sound'],
  ['Video', 'flash.media::Video'],
  ['ByteArray', 'flash.utils::ByteArray'],
  ['ByteArrayAsset', 'flash.utils::ByteArray'],
]);

/** The public class whose members an instance class has. Any other name stays. */
export function convertClassName(name: string): string {
  // Without the prefix the left side is false, without an entry it is undefined; both fall back to
  // the name. "SpriteAsset" behind the prefix gives "flash.display::Sprite".
  return (name.startsWith(home) && publicNames.get(name.slice(home.length))) || name;
}
register(convertClassName, 'flash.__native.format.swf.utils::convertClassName');
