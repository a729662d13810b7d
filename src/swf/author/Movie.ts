import { Rectangle } from '../../core/geom/Rectangle';
import { ByteArray } from '../../core/utils/ByteArray';
import { ASMMemOwner } from '../../kernel/codec/ASMMemOwner';
import { ModuleCPP } from '../../kernel/codec/ModuleCPP';
import { withBlock } from '../../kernel/codec/withBlock';
import { e2e, Error } from '../../kernel/errors';
import { is } from '../../kernel/types';
import type { SWFRawTag } from '../data/SWFRawTag';
import { SWFRectangle } from '../data/SWFRectangle';
import { SWFShapeWithStyle } from '../data/SWFShape';
import { SWFSymbol } from '../data/symbols';
import { SWF } from '../SWF';
import type { SWFData } from '../SWFData';
import { TagDefineBinaryData, TagFileAttributes, TagSetBackgroundColor } from '../tags/fileTags';
import { IDefinitionTag, type ITag } from '../tags/ITag';
import { TagDefineSound } from '../tags/soundTags';
import { TagSymbolClass } from '../tags/symbolTags';
import { TagDefineBitsJPEG2 } from '../tags/TagDefineBits';
import { TagDefineShape4 } from '../tags/TagDefineShape';
import { TagDefineSprite } from '../tags/TagDefineSprite';
import { TagDefineScalingGrid } from '../tags/videoTags';
import { defineButton, defineButtonSound, type ButtonOptions } from './buttons';
import type { Character } from './Character';
import { Font, type FontOptions } from './Font';
import { defineMorph } from './morph';
import { Outline } from './Outline';
import { defineEditText, defineText, type FieldOptions, type TextOptions } from './texts';
import { Timeline } from './Timeline';

export interface MovieOptions {
  /** In pixels. */
  width: number;
  height: number;
  /** Frames a second. */
  frameRate: number;
  background?: uint;
  /** The class of the movie itself. */
  documentClass?: string;
}

/** The first version that knows everything that is written here. */
const VERSION = 15;

type Draw = (pen: Outline) => unknown;

function outlineOf(draw: Draw): Outline {
  const pen = new Outline();
  draw(pen);
  pen.close();
  return pen;
}

/** The part of a box that can be seen through the window. */
function within(box: SWFRectangle, window?: Rectangle): SWFRectangle {
  if (!window) return box;
  const [left, top] = [Math.max(box.xmin, window.left * 20), Math.max(box.ymin, window.top * 20)];
  const [right, bottom] = [Math.min(box.xmax, window.right * 20), Math.min(box.ymax, window.bottom * 20)];
  return box.__setTwips(left, Math.max(left, right), top, Math.max(top, bottom));
}

/**
 * Writes a movie:
 *
 *     const movie = new Movie({ width: 700, height: 470, frameRate: 21 });
 *     const wheel = movie.shape(pen => pen.fill(radial([0xffffff, 0x888888], [0, 0], 20)).circle(0, 0, 20));
 *     const cart = movie.clip(clip => {
 *       const front = clip.place(wheel, { x: 40 });
 *       clip.label('rolls');
 *       for (let rotation = 0; rotation < 360; rotation += 30) {
 *         front.change({ rotation });
 *         clip.frame();
 *       }
 *     });
 *     movie.link('Cart', cart);
 *     movie.stage.place(cart, { name: 'cart', x: 100, y: 300 });
 *     writeFileSync('cart.swf', movie.publish());
 *
 * The same steps give the same bytes. Whatever does not fit the format throws. Pictures, fonts and the compression of the file
 * need the codec module: `await codecReady()` first.
 */
export class Movie {
  /** The main timeline. */
  readonly stage = new Timeline();
  private readonly definitions: ITag[] = [];
  private readonly symbols: SWFSymbol[] = [];
  private readonly fonts: Font[] = [];
  private lastId: uint = 0;

  constructor(private readonly options: MovieOptions) {
    if (options.documentClass) this.symbols.push(SWFSymbol.create(0, options.documentClass));
  }

  /** With a window, players need not draw what of the shape lies outside it. */
  shape(draw: Draw, window?: Rectangle): Character {
    const outline = outlineOf(draw);
    const tag = new TagDefineShape4();
    tag.characterId = ++this.lastId;
    tag.shapeBounds = within(outline.bounds(true), window);
    tag.edgeBounds = outline.bounds(false);
    tag.flags = outline.lineStyles.length ? 1 : 0;
    tag.shapes = new SWFShapeWithStyle();
    tag.shapes.records = outline.records;
    tag.shapes.fillStyles = outline.fillStyles;
    tag.shapes.lineStyles = outline.lineStyles;
    return this.define(tag, tag.shapeBounds);
  }

  /** A shape that turns into another, drawn in the same steps. Its placement's `ratio` tells how far. */
  morph(start: Draw, end: Draw): Character {
    const tag = defineMorph(++this.lastId, outlineOf(start), outlineOf(end));
    return this.define(tag, tag.startBounds);
  }

  /** A clip with a timeline of its own. Scaled with a `grid`, it keeps its corners: the grid is its middle. */
  clip(fill: (clip: Timeline) => unknown, { grid }: { grid?: Rectangle } = {}): Character {
    const timeline = new Timeline();
    fill(timeline);
    const tag = new Clip();
    tag._tags = timeline.__finish();
    tag.frameCount = timeline.frameCount;
    const clip = this.define(Object.assign(tag, { characterId: ++this.lastId }));
    if (!grid) return clip;
    const splitter = new SWFRectangle().__setTwips(grid.left * 20, grid.right * 20, grid.top * 20, grid.bottom * 20);
    this.definitions.push(Object.assign(new TagDefineScalingGrid(), { characterId: clip.id, splitter }));
    return clip;
  }

  button(options: ButtonOptions): Character {
    const button = this.define(defineButton(++this.lastId, options));
    if (options.sounds) this.definitions.push(defineButtonSound(button.id, options.sounds));
    return button;
  }

  /** A PNG, JPEG or GIF file, to be drawn with `bitmap` or `pen.picture`. */
  bitmap(file: Uint8Array): Character {
    const head = withBlock(file, ASMMemOwner.OWNER_IMAGE, (address, length) => ModuleCPP.decodeHead(address, length));
    if (!head.decodedHeadResult) throw new Error(`Not a picture that movies can hold: ${file.length} bytes.`);
    const tag = new TagDefineBitsJPEG2();
    tag.characterId = ++this.lastId;
    tag.bitmapData.__write(file);
    return this.define(tag, new Rectangle(0, 0, head.width, head.height));
  }

  /** An MP3 file, best at 44.1 kHz. The application can hold it instead of the movie: see `Library`. */
  sound(file: Uint8Array, { isLeftOut = false } = {}): Character {
    const tag = TagDefineSound.createWithMP3(++this.lastId, new ByteArray().__fromSubUint8Array(file));
    if (isLeftOut) tag.soundData.length = 0;
    return this.define(tag);
  }

  /** A TrueType font. `fontFiles` tells what else the application needs for it. */
  font(file: Uint8Array<ArrayBuffer>, options: FontOptions): Font {
    const { id = this.lastId + 1 } = options;
    if (id <= this.lastId)
      throw new Error(`The font "${options.name}" is to be ${id}, but ${this.lastId} are defined.`);
    this.lastId = id;
    const font = new Font(id, file, options);
    this.fonts.push(font);
    this.definitions.push(font.tag);
    return font;
  }

  text(text: string, options: TextOptions): Character {
    const tag = defineText(++this.lastId, text, options);
    return this.define(tag, tag.textBounds);
  }

  textField(options: FieldOptions): Character {
    const tag = defineEditText(++this.lastId, options);
    return this.define(tag, tag.bounds);
  }

  binary(file: Uint8Array): Character {
    const tag = new TagDefineBinaryData();
    tag.characterId = ++this.lastId;
    tag.binaryData.__write(file);
    return this.define(tag);
  }

  /** Binds a character to a class: "Game.Symbols.Cart". */
  link(className: string, character: Character): Character {
    this.symbols.push(SWFSymbol.create(character.id, className.replace('::', '.')));
    return character;
  }

  /** The font files by the keys under which the application embeds them, for the hash name of the movie's classes. */
  fontFiles(hash: string): Record<string, Uint8Array<ArrayBuffer>> {
    return Object.fromEntries(this.fonts.map(font => [font.keyFor(hash), font.file]));
  }

  publish({ isCompressed = true } = {}): Uint8Array<ArrayBuffer> {
    const { width, height, frameRate, background = 0xffffff } = this.options;
    const file = new File();
    file.version = VERSION;
    file.compressed = isCompressed;
    file.frameSize = new SWFRectangle().__setTwips(0, width * 20, 0, height * 20);
    file.frameRate = frameRate;
    const symbolClass = new TagSymbolClass();
    symbolClass.symbols = this.symbols;
    file._tags = [
      new TagFileAttributes(),
      TagSetBackgroundColor.create(background),
      ...this.definitions,
      ...(this.symbols.length ? [symbolClass] : []),
      ...this.stage.__finish(),
    ];
    file.frameCount = this.stage.frameCount;
    const bytes = new ByteArray().__fixed(true);
    file.publish(bytes);
    return bytes.__data();
  }

  private define(tag: ITag & { characterId?: uint }, bounds?: Rectangle): Character {
    this.definitions.push(tag);
    return { id: tag.characterId!, bounds };
  }
}

/** Movies that are read may come out with a hole where a tag fails; those that are made must not. */
function publishOrThrow(data: SWFData, tag: ITag, version: int): void {
  try {
    tag.publish(data, version);
  } catch (error) {
    const id = is(tag, IDefinitionTag) ? ` ${tag.characterId}` : '';
    throw new Error(`${tag.name}${id}: ${e2e(error).message}`);
  }
}

class File extends SWF {
  publishTag(data: SWFData, tag: ITag, raw: SWFRawTag | null, version: int): void {
    publishOrThrow(data, tag, version);
  }
}

class Clip extends TagDefineSprite {
  publishTag(data: SWFData, tag: ITag, raw: SWFRawTag | null, version: int): void {
    publishOrThrow(data, tag, version);
  }
}
