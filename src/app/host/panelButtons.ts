import { Stage } from '../../display/Stage';
import { allowsFullscreen } from '../../display/stage/Fullscreen';
import { current } from '../../kernel/current';
import { device } from '../../kernel/device';
import { hasPhoneBridge } from '../../kernel/phoneBridge';
import { SoundMixer } from '../../media/SoundMixer';
import type { IconName } from './panelIcons';

/** A switch of the settings panel. */
export interface Switch {
  /** For off and on. */
  icons: readonly [off: IconName, on: IconName];
  /** The next start finds it as it was left. */
  restore?: boolean;
  isOffered?(): boolean;
  /** Answers true when the panel has done its work and closes. */
  apply(isOn: boolean): boolean | void;
  /** How things stand, where something else can change them too. */
  read?(): boolean;
}

const isFullscreen = (): boolean => (current.stage?.displayState ?? 'normal') !== 'normal';

export const switches: Readonly<Record<string, Switch>> = {
  sound: {
    icons: ['HORN', 'HORN2'],
    restore: true,
    apply: isMuted => SoundMixer.__setMute(isMuted),
  },
  displayState: {
    icons: ['EXPAND', 'NARROW'],
    isOffered: () => !device.mobile && !hasPhoneBridge() && allowsFullscreen(),
    apply(isOn) {
      if (!current.stage || isFullscreen() === isOn) return false;
      current.stage.displayState = isOn ? 'fullScreen' : 'normal';
      return true;
    },
    read: isFullscreen,
  },
  magicDebug: {
    icons: ['MAGIC', 'MAGIC2'],
    apply: isOn => Stage.__setMagicDebug(isOn),
    read: () => Stage.__isMagicDebug(),
  },
};
