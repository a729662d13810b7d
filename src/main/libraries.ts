/** The libraries that are linked into the application, in the order in which they load. */
import buttons from '../../art/built/Buttons.swf?bytes';
import controls from '../../art/built/controls.swf?bytes';
import gamepad from '../../art/built/Gamepad.swf?bytes';
import sdk from '../../art/built/sdk.1.2.swf?bytes';
import gameMovie from '../../art/built/Thornwatch.swf?bytes';
import merry from '../../art/fonts/merry.ttf?bytes';
import narrow from '../../art/fonts/narrow.ttf?bytes';
import boldItalic from '../../art/fonts/sans-bold-italic.ttf?bytes';
import bold from '../../art/fonts/sans-bold.ttf?bytes';
import italic from '../../art/fonts/sans-italic.ttf?bytes';
import sans from '../../art/fonts/sans.ttf?bytes';
import soft from '../../art/fonts/soft.ttf?bytes';
import squareBold from '../../art/fonts/square-bold.ttf?bytes';
import square from '../../art/fonts/square.ttf?bytes';
import wide from '../../art/fonts/wide.ttf?bytes';
import defaultTheme from '../../art/libraries/Gamepad/default.json?raw';
import transparentTheme from '../../art/libraries/Gamepad/transparent.json?raw';
import { gameHash } from '../kernel/class';
import { embedLibrary, type Fetch } from '../movies/embedded';
import { library } from '../wrapper/libraries';

/** The title needs its music and the sound of presses. All others come when it stands, so that it stands sooner. */
const atTitle = import.meta.glob<Fetch>('../../art/built/sounds/{bgm_cover,hit_spell}.mp3', {
  query: '?bytes',
  import: 'default',
  eager: true,
});
/**
 * The exclusion has to name the same files as the pattern above. A file named only there would be
 * found by both, and the spread below would let this entry win; one named only here would be in
 * neither.
 */
const later = import.meta.glob<Fetch>(['../../art/built/sounds/*.mp3', '!**/{bgm_cover,hit_spell}.mp3'], {
  query: '?later',
  import: 'default',
  eager: true,
});
/**
 * The key is the bare file name: `../../art/built/sounds/hit_spell.mp3` becomes `hit_spell`. The
 * pattern takes only letters, digits and underscores, so `a-b.mp3` would end up as `b`.
 */
const sounds = Object.entries({ ...atTitle, ...later }).map(([file, load]) => [/(\w+)\.mp3$/.exec(file)![1]!, load]);

const path = 'component/library.swf';
const themes = 'assets/Config/Themes/Developer';

/**
 * Gives back a function, as the themes are to be fetched like any other file; the text is encoded
 * when that is called.
 */
const encode = (text: string) => (): Uint8Array<ArrayBuffer> => new TextEncoder().encode(text);

// These keys name a style and a font of the device, with no movie in them.
embedLibrary({
  name: 'playerglobal',
  fonts: {
    'device|boldItalic::Segoe UI Bold Italic': boldItalic,
    'device|bold::Segoe UI Bold': bold,
    'device|italic::Segoe UI Italic': italic,
    'device|regular::Segoe UI Regular': sans,
  },
});
embedLibrary({ name: 'Buttons', movie: { path, hash: library.buttons, load: buttons } });
embedLibrary({ name: 'sdk.1.2', movie: { path, hash: '__3db3e6f9ebd8235a70dd634761261288', load: sdk } });
// A key for an embedded font consists of the movie's hash, the font's character id in that movie
// and its name. All three have to agree with the movie, so a rebuilt movie with other ids needs
// other keys.
embedLibrary({
  name: 'controls',
  movie: { path, hash: library.controls, load: controls },
  fonts: { [`embedded|regular::${library.controls}|81|Myriad Pro`]: sans },
});
// The themes lie beside the movie under their full paths, such as
// `assets/Config/Themes/Developer/default.json`.
embedLibrary({
  name: 'Gamepad',
  movie: { path, hash: library.gamepad, load: gamepad },
  files: {
    [`${themes}/default.json`]: encode(defaultTheme),
    [`${themes}/transparent.json`]: encode(transparentTheme),
  },
  fonts: { [`embedded|regular::${library.gamepad}|101|Myriad Pro`]: sans },
});
embedLibrary({
  name: '17-Thornwatch',
  movie: {
    path: 'assets/Thornwatch.swf',
    hash: gameHash,
    domainType: 1,
    load: gameMovie,
    sounds: Object.fromEntries(sounds) as Record<string, Fetch>,
  },
});
// There is no movie in this entry: its fonts belong to the one above through `gameHash`. One font
// file may stand under several keys, as `sans` does.
embedLibrary({
  name: 'Thornwatch.swf',
  fonts: {
    [`embedded|regular::${gameHash}|186|Gadget`]: wide,
    [`embedded|regular::${gameHash}|195|Hobo Std Medium`]: soft,
    [`embedded|regular::${gameHash}|355|Impact`]: narrow,
    [`embedded|regular::${gameHash}|358|Cheri`]: merry,
    [`embedded|regular::${gameHash}|772|xscale`]: squareBold,
    [`embedded|regular::${gameHash}|781|Tahoma`]: sans,
    [`embedded|regular::${gameHash}|2949|Eurostile`]: square,
  },
});
