/** The classes of the symbols that the controls and the border are drawn with. Themes name them. */
import { as3, definitionOf, type Class } from '../../kernel/class';
import { MovieClip } from '../../swf/instance/MovieClip';
import { symbolOf } from '../libraries';

const clip = 'flash.__native.format.swf.instance::MovieClip';
const of = (type: string, ...names: string[]): Record<string, string> =>
  Object.fromEntries(names.map(name => [name, type]));

/** Controls come in two looks, whose names differ by "Transparent". The named parts have their types. */
const controls: Record<string, (look: string) => Record<string, string>> = {
  Arrows: () => of(clip, 'btnDown', 'btnLeft', 'btnRight', 'btnUp'),
  Buttons: () => of(clip, 'btn'),
  Camera: () => of(clip, 'bg', 'btnJoystic'),
  Joystic: () => of(clip, 'bg', 'btnJoystic'),
  PedalBrake: () => ({}),
  PedalGas: () => of(clip, 'bg', 'btnArrow'),
  Pedal: look => ({ pedalBrake: `DeveloperPedalBrakeControl${look}`, pedalGas: `DeveloperPedalGasControl${look}` }),
  ShooterFire: () => ({}),
  WheelRotate: () => of(clip, 'bg', 'btnWheel'),
};

const symbols: Record<string, Record<string, string>> = {
  DeveloperJoysticControl2: of(clip, 'bg', 'btnJoystic'),
  DeveloperSystemButton: {},
  DeveloperSystemButton1: {},
  DeveloperSystemButtonTransparent: {},
  Developer_down_bg: {},
  Developer_hor_line: {},
  Developer_left_BG: {},
  Developer_ver_line: {},
  Developer_ver_line_2: {},
  logo_cvn: { logo: 'logo_cvn1' },
  logo_cvn1: {},
  logo_cvn2: {},
};
for (const [name, parts] of Object.entries(controls))
  for (const look of ['', 'Transparent']) symbols[`Developer${name}Control${look}`] = parts(look);

for (const [name, fields] of Object.entries(symbols)) {
  const cls = class extends MovieClip {
    constructor() {
      super();
      this.constructFromTag(symbolOf('controls', name));
      const stop = (): void => this.stop();
      if (name === 'DeveloperSystemButton') this.addFrameScript(0, stop, 1, stop);
    }
  };
  as3(cls, name, { dynamic: true }, { fields });
}

export const symbolClass = (name: string): Class<MovieClip> => definitionOf<Class<MovieClip>>(name)!;
