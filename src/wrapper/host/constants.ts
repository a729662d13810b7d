/** Values that the host's SDK knows, as the facade offers them. It may answer others: nothing is checked against these. */
import { as3 } from '../../kernel/class';

export class Events {
  static {
    as3(this, 'com.quillfenlab.__.events::Events');
  }

  PAUSE: string = 'pause';
  RESUME: string = 'resume';
  MUTE: string = 'mute';
  UNMUTE: string = 'unmute';
  QUIT: string = 'quit';
  SIGNED_IN: string = 'signed.in';
  SIGNED_OUT: string = 'signed.out';
  STORE_READY: string = 'store.ready';
}

export class States {
  static {
    as3(this, 'com.quillfenlab.__.game::States');
  }

  LOAD: string = 'load';
  IDLE: string = 'idle';
  PLAY: string = 'play';
  PAUSE: string = 'pause';
}

export class Providers {
  static {
    as3(this, 'com.quillfenlab.__.provider::Providers');
  }

  CORVANE: string = 'quillfen';
  DUNMOOR: string = 'dunmoor';
  FACEBOOK_INSTANT: string = 'fbinstant';
  MSN: string = 'msn';
  AOL: string = 'aol';
  GAME_HOUSE: string = 'gamehouse';
  ZYLOM: string = 'zylom';
  IWIN: string = 'iwin';
  IPLAY: string = 'iplay';
  WILD_TANGENT: string = 'wildtangent';
  HYVES_GAMES: string = 'hyvesgames';
  OTHER: string = 'other';
}

export class DevicePlatforms {
  static {
    as3(this, 'com.quillfenlab.__.system::DevicePlatforms');
  }

  WINDOWS: string = 'windows';
  MACOS: string = 'macos';
  IOS: string = 'ios';
  ANDROID: string = 'android';
  LINUX: string = 'linux';
  UNKNOWN: string = 'unknown';
}

export class Themes {
  static {
    as3(this, 'com.quillfenlab.__.ui::Themes');
  }

  DARK: string = 'dark';
  LIGHT: string = 'light';
}

export class UIElementsEnum {
  static {
    as3(this, 'com.quillfenlab.__.ui::UIElementsEnum');
  }

  MORE_GAMES: string = 'moregames';
  LOGO: string = 'logo';
}
