import { as3 } from '../kernel/class';
import { native } from '../kernel/metaTags';

/** How edges of letters were to be smoothed at a size; fonts here need no such tables. */
export class CSMSettings {
  static {
    as3(this, 'flash.text::CSMSettings', { final: true, meta: [native('CSMSettingsObject', 'CSMSettingsClass')] });
  }

  fontSize: number;
  insideCutoff: number;
  outsideCutoff: number;

  constructor(fontSize: number, insideCutoff: number, outsideCutoff: number) {
    this.fontSize = Number(fontSize);
    this.insideCutoff = Number(insideCutoff);
    this.outsideCutoff = Number(outsideCutoff);
  }
}
