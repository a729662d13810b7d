/*
 * Decodes the header of an MPEG audio frame and puts the frame together again as bytes. The caller
 * passes header bytes 0 to 3 in order, because the rates in byte 2 are looked up by the version
 * and layer from byte 1. After that `hasCRC` tells whether two checksum bytes follow, and `size`
 * how many bytes belong in `data`. `getFrame` then joins the three pieces. The next header
 * overwrites the decoded fields, but `data` stays until the caller replaces it.
 */
import { ByteArray } from '../../core/utils/ByteArray';
import { as3 } from '../../kernel/class';
import { Error } from '../../kernel/errors';

/**
 * The leading 0 lets the index from the header be used directly: the 14 listed rates stand at 1 to
 * 14.
 */
const rates = (text: string): number[] => [0, ...text.split(' ').map(Number)];
/** Kilobits a second by version, layer and index; index 0 leaves the rate open. */
const mpegBitrates = [
  [
    rates('32 64 96 128 160 192 224 256 288 320 352 384 416 448'),
    rates('32 48 56 64 80 96 112 128 160 192 224 256 320 384'),
    rates('32 40 48 56 64 80 96 112 128 160 192 224 256 320'),
  ],
  [
    rates('32 48 56 64 80 96 112 128 144 160 176 192 224 256'),
    rates('8 16 24 32 40 48 56 64 80 96 112 128 144 160'),
    rates('8 16 24 32 40 48 56 64 80 96 112 128 144 160'),
  ],
];
/**
 * By version and index. Index 3 has no entry, and `__setRates` takes the undefined it gives as an
 * error.
 */
const mpegSamplingRates = [
  [44100, 48000, 32000],
  [22050, 24000, 16000],
  [11025, 12000, 8000],
];

/** The header of an MP3 frame, checked byte by byte. One object serves for frame after frame. */
export class MPEGFrame {
  static {
    as3(this, 'flash.__native.format.swf.data.etc::MPEGFrame');
  }

  /**
   * Versions and layers are numbered as rows of the tables above, not as the bits in the header,
   * where version 1.0 is 3 and Layer III is 1.
   */
  static readonly MPEG_VERSION_1_0: uint = 0;
  static readonly MPEG_VERSION_2_0: uint = 1;
  static readonly MPEG_VERSION_2_5: uint = 2;
  static readonly MPEG_LAYER_I: uint = 0;
  static readonly MPEG_LAYER_II: uint = 1;
  static readonly MPEG_LAYER_III: uint = 2;
  static readonly CHANNEL_MODE_STEREO: uint = 0;
  static readonly CHANNEL_MODE_JOINT_STEREO: uint = 1;
  static readonly CHANNEL_MODE_DUAL: uint = 2;
  static readonly CHANNEL_MODE_MONO: uint = 3;

  private _version: uint = 0;
  private _layer: uint = 0;
  private _bitrate: uint = 0;
  private _samplingRate: uint = 0;
  private _padding: boolean = false;
  private _channelMode: uint = 0;
  private _channelModeExt: uint = 0;
  private _copyright: boolean = false;
  private _original: boolean = false;
  private _emphasis: uint = 0;
  private _hasCRC: boolean = false;
  private readonly _header: ByteArray = new ByteArray();
  private readonly _crc: ByteArray = new ByteArray();
  /**
   * Set by the caller and not checked against `size`; null counts as empty.
   */
  data: ByteArray | null = null;

  constructor() {
    // The fixed lengths make `getFrame` write four and two bytes, whatever has been set so far.
    this._header.length = 4;
    this._crc.length = 2;
  }

  get version(): uint {
    return this._version;
  }
  get layer(): uint {
    return this._layer;
  }
  /** Kilobits a second. */
  get bitrate(): uint {
    return this._bitrate;
  }
  get samplingrate(): uint {
    return this._samplingRate;
  }
  get padding(): boolean {
    return this._padding;
  }
  get channelMode(): uint {
    return this._channelMode;
  }
  get channelModeExt(): uint {
    return this._channelModeExt;
  }
  get copyright(): boolean {
    return this._copyright;
  }
  get original(): boolean {
    return this._original;
  }
  get emphasis(): uint {
    return this._emphasis;
  }
  get hasCRC(): boolean {
    return this._hasCRC;
  }
  get crc(): uint {
    // Reading moves the position, so it is set back for the getter to work more than once.
    this._crc.position = 0;
    return this._crc.readUnsignedShort();
  }
  /** The same for every frame, although frames of version 2 hold half as many. */
  get samples(): uint {
    return 1152;
  }

  /** The bytes behind the header and the checksum. */
  get size(): uint {
    // 1152 samples at 8 bits to the byte and 1000 bits to the kilobit give 144000; half the
    // samples give 72000. Bytes 1 and 2 must have been set, as the division needs a sampling rate.
    const bytesPerBit = this._version === MPEGFrame.MPEG_VERSION_1_0 ? 144000 : 72000;
    // At 128 kbit/s and 44100 Hz this is 417.96, so 417 bytes, or 418 with padding.
    const length = Math.floor((bytesPerBit * this._bitrate) / this._samplingRate) + (this._padding ? 1 : 0);
    return length - (this._hasCRC ? 6 : 4);
  }

  setHeaderByteAt(index: uint, value: uint): void {
    switch (index) {
      case 0:
        if (value !== 0xff) throw new Error('Not a MPEG header.');
        break;
      case 1:
        this.__setKind(value);
        break;
      case 2:
        this.__setRates(value);
        break;
      case 3:
        this._channelMode = value >> 6;
        this._channelModeExt = (value >> 4) & 3;
        this._copyright = (value & 8) !== 0;
        this._original = (value & 4) !== 0;
        this._emphasis = value & 3;
        break;
      default:
        throw new Error('Index out of bounds.');
    }
    // Reached only if the byte has passed its check, so a refused byte is not stored.
    this._header.__set(index, value);
  }

  private __setKind(value: uint): void {
    // The three highest bits complete the eleven set bits that begin a frame.
    if (value >> 5 !== 7) throw new Error('Not a MPEG header.');
    // 0xfb gives version bits 3, layer bits 1 and a last bit of 1: version 1.0, Layer III, no
    // checksum.
    const version = (value >> 3) & 3;
    if (version < 2) throw new Error('Unsupported MPEG version.');
    this._version = version === 3 ? MPEGFrame.MPEG_VERSION_1_0 : MPEGFrame.MPEG_VERSION_2_0;
    if (((value >> 1) & 3) !== 1) throw new Error('Unsupported MPEG layer.');
    this._layer = MPEGFrame.MPEG_LAYER_III;
    // The bit is inverted: 0 means that a checksum follows the header.
    this._hasCRC = (value & 1) === 0;
  }

  private __setRates(value: uint): void {
    const bitrate = value >> 4;
    // Only 1 to 14 have a rate in the table, so the lookup below finds a number.
    if (bitrate === 0 || bitrate === 15) throw new Error('Unsupported bitrate index.');
    // 0x90 has index 9, which is 128 for Layer III of version 1.0.
    this._bitrate = mpegBitrates[this._version]![this._layer]![bitrate]!;
    const samplingRate = mpegSamplingRates[this._version]![(value >> 2) & 3];
    if (samplingRate === undefined) throw new Error('Unsupported samplingrate index.');
    this._samplingRate = samplingRate;
    this._padding = (value & 2) !== 0;
  }

  setCRCByteAt(index: uint, value: uint): void {
    // The checksum is stored but not compared with the data; `getFrame` writes it only if the
    // header announced one.
    if (index > 1) throw new Error('Index out of bounds.');
    this._crc.__set(index, value);
  }

  /** The whole frame: header, checksum and `data`. */
  getFrame(): ByteArray {
    // A new array each time, so the caller can keep it while this object goes on to the next
    // frame.
    const frame = new ByteArray();
    frame.writeBytes(this._header);
    if (this._hasCRC) frame.writeBytes(this._crc);
    if (this.data) frame.writeBytes(this.data);
    return frame;
  }

  toString(): string {
    const version = ['1.0', '2.0', '2.5'][this._version];
    const layer = ['I', 'II', 'III'][this._layer];
    const mode = ['Stereo', 'Joint stereo', 'Dual channel', 'Mono'][this._channelMode];
    return `MPEG ${version} Layer ${layer}, ${this._bitrate} kbit/s, ${this._samplingRate} Hz, ${mode}, ${this.size} bytes`;
  }
}
