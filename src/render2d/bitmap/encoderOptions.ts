/** What `BitmapData.encode` is told. The class alone chooses the format. */
import { as3 } from '../../kernel/class';
import { api, native } from '../../kernel/metaTags';

export class PNGEncoderOptions {
  static {
    as3(this, 'flash.display::PNGEncoderOptions', {
      meta: [native('PNGEncoderOptionsObject', 'PNGEncoderOptionsClass'), api('680')],
    });
  }

  /** Makes no difference here. */
  fastCompression: boolean;

  constructor(fastCompression: boolean = false) {
    this.fastCompression = !!fastCompression;
  }
}

export class JPEGEncoderOptions {
  static {
    as3(this, 'flash.display::JPEGEncoderOptions');
  }

  /** From 1 to 100. */
  quality: uint;

  constructor(quality: uint = 80) {
    this.quality = quality >>> 0;
  }
}

export class JPEGXREncoderOptions {
  static {
    as3(this, 'flash.display::JPEGXREncoderOptions');
  }

  /** 0 to 100: the higher, the smaller and the worse the picture. */
  quantization: uint;
  /** Like the last one, it makes no difference here. */
  colorSpace: string;
  trimFlexBits: uint;

  constructor(quantization: uint = 20, colorSpace: string = 'auto', trimFlexBits: uint = 0) {
    this.quantization = quantization >>> 0;
    this.colorSpace = colorSpace;
    this.trimFlexBits = trimFlexBits >>> 0;
  }
}
