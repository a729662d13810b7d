/** The wrapper's libraries for tests: the start of a page brings them otherwise. */
import controls from '../../../art/built/controls.swf?bytes';
import defaultTheme from '../../../art/libraries/Gamepad/default.json?raw';
import transparentTheme from '../../../art/libraries/Gamepad/transparent.json?raw';
import { ByteArray } from '../../core/utils/ByteArray';
import { files } from '../../movies/embedded';
import { SWF } from '../../swf/SWF';
import { library } from '../libraries';

export function embedThemes(): void {
  for (const [name, text] of Object.entries({ default: defaultTheme, transparent: transparentTheme })) {
    const bytes = new ByteArray();
    bytes.writeUTFBytes(text);
    files[`{Gamepad}/assets/Config/Themes/Developer/${name}.json`] = { bytes };
  }
}

/** The symbols of the controls. Needs the codec module. */
export function embedArtwork(): SWF {
  const movie = new SWF(new ByteArray().__fromSubUint8Array(controls()), library.controls);
  movie.register();
  return movie;
}
