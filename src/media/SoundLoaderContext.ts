import { as3 } from '../kernel/class';

/** How a sound is to be loaded; browsers decide that for themselves. */
export class SoundLoaderContext {
  static {
    as3(this, 'flash.media::SoundLoaderContext', { fields: { bufferTime: NaN, checkPolicyFile: false } });
  }

  bufferTime: number;
  checkPolicyFile: boolean;

  constructor(bufferTime: number = 1000, checkPolicyFile: boolean = false) {
    this.bufferTime = Number(bufferTime);
    this.checkPolicyFile = !!checkPolicyFile;
  }
}
