/*
 * Checks what display objects come out of a movie's characters: their class, content, states and
 * sounds, and what is left after they return or are unloaded. Most tests describe a movie with the
 * author's Movie, play it, then look at the children of its root; pass() moves the player on by
 * frames. Two tests write the movie as bytes instead. The variable `movie` is shared and replaced
 * before each test, so characters must be made inside the test that uses them.
 */
import { beforeAll, beforeEach, describe, expect, test, vi } from 'vitest';
import { Rectangle } from '../../core/geom/Rectangle';
import { DisplayObjectInternal } from '../../display/internal/DisplayObjectInternal';
import { Shape as PublicShape } from '../../display/Shape';
import { MouseEvent } from '../../events/input/MouseEvent';
import { gameClass, register } from '../../kernel/class';
import { codecReady } from '../../kernel/codec/start';
import { fixtures } from '../../kernel/codec/testing/fixtures';
import { ApplicationDomain } from '../../system/ApplicationDomain';
import type { Character } from '../author/Character';
import { Movie } from '../author/Movie';
import { SWFButtonRecord } from '../data/buttons';
import { SWFAsset } from '../data/symbols';
import type { TagImportAssets } from '../tags/symbolTags';
import type { TagVideoFrame } from '../tags/videoTags';
import { load } from '../testing/fixtures';
import { play, type Player } from '../testing/play';
import { convertClassName } from '../utils/convertClassName';
import { ObjCUtils } from '../utils/ObjCUtils';
import { SpriteAsset } from './assets';
import { Bitmap } from './Bitmap';
import { BitmapData } from './BitmapData';
import { ByteArray } from './ByteArray';
import type { MorphShape } from './MorphShape';
import { MovieClip } from './MovieClip';
import { Shape } from './Shape';
import { showsTag } from './showsTag';
import { SimpleButton } from './SimpleButton';
import { Sprite } from './Sprite';
import { SWFSoundEngine } from './SWFSoundEngine';
import { tag } from '../testing/tag';

beforeAll(codecReady);

let movie: Movie;
// `void` keeps the hook from returning the movie, since Vitest gives a meaning to what a
// beforeEach hook returns: a function there is called as cleanup.
beforeEach(() => void (movie = new Movie({ width: 100, height: 100, frameRate: 21 })));
const box = (size = 10, x = 0) => movie.shape(pen => pen.fill(0xff).rect(x, 0, size, size));

/**
 * The static block registers the name as soon as the class is defined, while the tests are still
 * being collected, so it can be found before a movie plays.
 */
class Tower extends MovieClip {
  static {
    gameClass(this, 'test::Tower');
  }
}
class Yard extends MovieClip {
  static {
    gameClass(this, 'test::Yard');
  }
  /**
   * `declare` makes no field at run time. A real one could be initialised after the parent's
   * constructor and cover the child that the timeline has put under this name.
   */
  declare gate: Tower;
  declare door: Tower;
}

describe('the class of a character', () => {
  test('is the one that its name leads to, or that its parent wants', () => {
    const clip = movie.clip(timeline => timeline.place(box()));
    const other = movie.clip(timeline => timeline.place(box()));
    movie.link('test::Tower', clip);
    const yard = movie.clip(timeline => [
      timeline.place(other, { name: 'gate' }),
      timeline.place(clip, { name: 'keep' }),
      timeline.place(other, { name: 'shed' }),
    ]);
    // Linked with a dot although the class is registered with `::`; both lead to the same class.
    movie.link('test.Yard', yard);
    movie.stage.place(yard, { name: 'yard' });
    const { yard: made } = play(movie).root as MovieClip & { yard: Yard & Record<string, unknown> };
    expect(made).toBeInstanceOf(Yard);
    // The types declared in Yard do not exist at run time, so the unlinked character under `gate`
    // is a plain MovieClip, as it is under `shed`. `keep` is a Tower through its link.
    expect([made.gate, made.keep, made.shed].map(child => (child as object).constructor)).toEqual([
      MovieClip,
      Tower,
      MovieClip,
    ]);
  });

  test('that is missing, or shows nothing, is reported once', () => {
    register(class Notes {}, 'Notes');
    const [lost, notes] = [movie.clip(() => {}), movie.clip(() => {})];
    movie.link('test.Lost', lost);
    movie.link('Notes', notes);
    // Both characters are placed twice, so a report for each placement would give four errors
    // instead of two. All four placements still give a child.
    for (const character of [lost, notes, lost, notes]) movie.stage.place(character);
    const { root, swf } = play(movie);
    expect(root.numChildren).toBe(4);
    // vi.mocked() changes just the type, so console.error has to be a mock before this test
    // starts. The errors come in the order in which the names are first met.
    expect(vi.mocked(console.error).mock.calls.flat()).toEqual([
      `Error: decompiled class "test.Lost" wasn't found`,
      'Error: decompiled class "Notes" is not DisplayObject',
    ]);
    vi.mocked(console.error).mockClear();
    // The linked name still makes a symbol, with MovieClip standing in for the class that was not
    // found. A name that the movie does not link gives null.
    expect(swf.createSymbol('test.Lost')).toBeInstanceOf(MovieClip);
    expect(swf.createSymbol('nobody')).toBe(null);
  });

  test('that has not come with its movie is no error, and programs hear how to make its symbol', () => {
    const warn = vi.spyOn(console, 'warn').mockReturnValue();
    for (const name of ['Hero', 'units.Foe']) movie.link(name, box());
    const swf = load(movie.publish({ isCompressed: false }));
    swf.register();
    expect([swf.createSymbol('Hero'), swf.createSymbol('units.Foe')]).toEqual([expect.any(Shape), expect.any(Shape)]);
    // Two linked names lack a class, yet one warning covers both.
    expect(warn).toHaveBeenCalledExactlyOnceWith(expect.stringContaining('createSymbol'));
    // The uid ties the domain to this movie. That is how the error for a name the movie links can
    // tell how to make the symbol, while the one for an unknown name ends after "not defined".
    const domain = Object.assign(new ApplicationDomain().__strict(), { __swfInstanceUID: swf.uid! });
    expect(() => domain.getDefinition('units::Foe')).toThrow('createSymbol("units::Foe")');
    expect(() => domain.getDefinition('Nobody')).toThrow(/Nobody is not defined.$/);
    swf.unregister();
  });

  test('names are found with either mark between package and class; exports come first', () => {
    const { swf } = play(movie);
    swf._assets.push(SWFAsset.create(7, 'units.Hero'), SWFAsset.create(8, 'units.Hero'));
    // Both spellings reach 7, the first of two assets with the same name, and never 8. A name
    // without its package, a number that no asset has and null find nothing.
    const found = ['units::Hero', 'units.Hero', '::Hero', 7, 9, null].map(key => swf.getSWFAsset(key)?.characterId);
    expect(found).toEqual([7, 7, undefined, 7, undefined, undefined]);
  });

  test('sounds and fonts are not placed; a number without a definition is an empty clip', () => {
    const bytes = movie.binary(Uint8Array.of(1));
    movie.stage.place(bytes);
    movie.stage.place({ id: 99 });
    const { root } = play(movie);
    // Two placements, one child: the binary data adds none, so index 0 already holds the clip made
    // for the undefined 99.
    expect([root.numChildren, root.getChildAt(0)]).toEqual([1, expect.any(MovieClip)]);
  });
});

test('what a movie places and does not hold is named once', () => {
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {});
  // The same number is placed at depths 1 and 2, so warning once per placement would give two
  // calls.
  const place = (depth: number): number[] => tag(4, 77, 0, depth, 0, 0);
  const head = [0x46, 0x57, 0x53, 8, 0, 0, 0, 0, 0, 0, 21, 1, 0];
  play(Uint8Array.from([...head, ...place(1), ...place(2), ...tag(1), ...tag(0)]));
  expect(warn).toHaveBeenCalledExactlyOnceWith(expect.stringContaining('placed that the movie does not hold'));
});

describe('shapes', () => {
  test('share one drawing until somebody draws', () => {
    const shape = box();
    movie.stage.place(shape);
    movie.stage.place(shape);
    const { root } = play(movie);
    const [first, second] = [root.getChildAt(0) as Shape, root.getChildAt(1) as Shape];
    expect(first.width).toBe(10);
    expect(first.__internal._graphics!._source).toBe(second.__internal._graphics!._source);
    // Drawing must give the first shape a source of its own. Were the shared one changed, the
    // second would grow to 50 as well.
    first.graphics.drawRect(0, 0, 50, 50);
    expect([first.width, second.width]).toEqual([50, 10]);
  });

  test('that many clips morph keep no more states than all of them need', () => {
    const morph = movie.morph(
      pen => pen.fill(1).rect(0, 0, 1, 1),
      pen => pen.fill(1).rect(0, 0, 201, 1),
    );
    const clip = movie.clip(timeline => {
      const placed = timeline.place(morph);
      // The width goes from 1 to 201, so a ratio of i / 200 gives 1 + i. The first frame has i =
      // 0, and after 199 more i is 199, which makes the width 200.
      for (let i = 0; i < 200; i++) {
        placed.change({ ratio: i / 200 });
        timeline.frame();
      }
    });
    for (let i = 0; i < 150; i++) movie.stage.place(clip);
    const { root, pass } = play(movie);
    pass(199);
    const shapes = Array.from({ length: 150 }, (_, i) => (root.getChildAt(i) as MovieClip).getChildAt(0) as MorphShape);
    expect(shapes.map(({ width }) => Math.round(width))).toEqual(Array(150).fill(200));
    // If each of the 150 shapes kept a state for each of its 200 ratios, there would be 30,000 of
    // them, well over the limit.
    const states = shapes.reduce((sum, shape) => sum + shape.__internal.__shapeStates!.size, 0);
    expect(states).toBeLessThanOrEqual(20_000);
  });

  test('of a clip with a grid know it', () => {
    movie.stage.place(
      movie.clip(timeline => timeline.place(box()), { grid: new Rectangle(2, 3, 4, 5) }),
      { name: 'panel' },
    );
    const { panel } = play(movie).root as MovieClip & { panel: MovieClip };
    expect(String(panel.scale9Grid)).toBe('(x=2, y=3, w=4, h=5)');
  });
});

describe('a button', () => {
  const playButton = (): Player & { button: SimpleButton; send: (type: string) => void } => {
    const button = movie.button({
      up: box(10),
      over: [box(20), [box(5), { x: 30, alpha: 0.5, blendMode: 'layer' }]],
      down: box(30),
    });
    movie.stage.place(button, { name: 'button' });
    const player = play(movie);
    const { button: made } = player.root as MovieClip & { button: SimpleButton };
    return { ...player, button: made, send: type => void made.__dispatchMouse(new MouseEvent(type)) };
  };

  test('shows what each state has', () => {
    const { button, send } = playButton();
    // The order counts, as each event starts from the state that the one before left. Over is 35
    // wide because its second box, 5 wide, begins at 30. Releasing the mouse leads back to over,
    // not to up.
    const widths = [null, 'mouseOver', 'mouseDown', 'mouseUp', 'mouseOut'].map(type => {
      if (type) send(type);
      return button.width;
    });
    expect(widths).toEqual([10, 35, 30, 35, 10]);
    const second = (button.overState as Sprite).getChildAt(1)!;
    expect([second.x, second.alpha, second.blendMode]).toEqual([30, 0.5, 'layer']);
  });

  test('stacks parts of the same depth as its movie lists them', () => {
    // Made before playButton() plays the movie, so that the records below name characters which
    // that movie holds.
    const [first, second, third] = [box(10), box(20), box(30)];
    const { button } = playButton();
    const part = ({ id: characterId }: Character, placeDepth: uint) =>
      Object.assign(new SWFButtonRecord(), { characterId, placeDepth });
    const state = button.__processState('up', [part(first, 1), part(second, 1), part(third, 2)]) as Sprite;
    expect([0, 1, 2].map(index => state.getChildAt(index)!.width)).toEqual([10, 20, 30]);
  });

  test('plays a sound for each change', () => {
    const played: uint[] = [];
    // Takes the place of the real engine, so nothing sounds and just the ids are noted. It has to
    // be set before play(), because a button already asks for a sound while it is built.
    vi.spyOn(SWFSoundEngine.prototype, 'process').mockImplementation(
      ({ characterId }) => void played.push(characterId),
    );
    // Four blocks of 417 bytes. Each begins with the four listed bytes, as `i % 417` starts again
    // from 0 there; for the remainders 4 to 416 the list has no entry and `??` puts in 0.
    const frame = Uint8Array.from({ length: 417 * 4 }, (_, i) => [0xff, 0xfb, 0x90, 0x64][i % 417] ?? 0);
    const [over, out, down, up] = Array.from({ length: 4 }, () => movie.sound(frame));
    const button = movie.button({ up: box(), over: box(), down: box(), sounds: { over, out, down, up } });
    movie.stage.place(button, { name: 'button' });
    movie.stage.sound(over!);
    const { button: made } = play(movie).root as MovieClip & { button: SimpleButton };
    // The second mouseUp finds the button in its over state already and changes nothing, so these
    // five events add four sounds.
    for (const type of ['mouseOver', 'mouseDown', 'mouseUp', 'mouseUp', 'mouseOut'])
      made.__dispatchMouse(new MouseEvent(type));
    // Built, it goes to its up state; then the main timeline starts its sound.
    expect(played).toEqual([out, over, over, down, up, out].map(sound => sound!.id));
  });

  test('has its states when it comes back to the timeline', () => {
    const placed = movie.stage.place(movie.button({ up: box(10), over: box(20) }), { name: 'button' });
    movie.stage.frame();
    placed.remove();
    movie.stage.frame();
    const { root, pass } = play(movie);
    const { button } = root as MovieClip & { button: SimpleButton };
    button.enabled = false;
    // The first pass reaches the frame without the button, the second goes round to the first
    // frame. The same object is taken back, with `enabled` true again although code had set it to
    // false.
    pass(2);
    expect([button.parent, button.width, button.enabled]).toEqual([root, 10, true]);
  });

  test('that shows itself is left out there', () => {
    vi.spyOn(console, 'warn').mockImplementation(() => {});
    const shape = box();
    // Relies on ids being given in order: with the shape as 5, this clip is 6 and the button made
    // next is 7, which is 5 + 2. So the clip places the very button that it is a part of.
    const clip = movie.clip(timeline => timeline.place({ id: shape.id + 2 }));
    movie.stage.place(movie.button({ up: [shape, clip] }));
    // The width is that of the box alone; the clip that leads back to the button adds nothing, and
    // building ends.
    expect(play(movie).root.getChildAt(0)!.width).toBe(10);
    expect(console.warn).toHaveBeenCalled();
  });

  test('a clip in button mode goes to its labels', () => {
    movie.stage.place(
      movie.clip(timeline => timeline.label('_up').frame().label('_over').frame().label('_down').frame()),
      { name: 'clip' },
    );
    const { clip } = play(movie).root as MovieClip & { clip: MovieClip };
    // Stopped, the clip stays where the mouse events send it, so the labels read below come from
    // them alone.
    clip.gotoAndStop(1);
    clip.buttonMode = true;
    const seen = ['mouseOver', 'mouseDown', 'mouseUp', 'mouseOut'].map(type => {
      clip.__dispatchMouse(new MouseEvent(type));
      return clip.currentLabel;
    });
    expect(seen).toEqual(['_over', '_down', '_over', '_up']);
  });
});

describe('pictures and data', () => {
  class Cover extends BitmapData {
    static {
      gameClass(this, 'test::Cover');
    }
  }
  class Table extends ByteArray {
    static {
      gameClass(this, 'test::Table');
    }
  }

  test('classes get what they are linked to', () => {
    const picture = movie.link('test.Cover', movie.bitmap(fixtures['alpha.png']!));
    movie.link('test.Table', movie.binary(Uint8Array.of(7, 8, 9)));
    movie.stage.place(picture);
    movie.stage.place(picture);
    const { root, swf } = play(movie);
    const { width, height } = picture.bounds!;
    const [first, second] = [root.getChildAt(0) as Bitmap, root.getChildAt(1) as Bitmap];
    // The linked class is that of the pixels, so the placed object itself is a plain Bitmap. Each
    // of the two has pixels of its own, and changing one leaves the other as it was.
    expect([first.constructor, first.bitmapData === second.bitmapData]).toEqual([Bitmap, false]);
    expect(swf.getDefinitionTag(picture.id)).toBe(first.__tag);

    const table = new Table();
    expect([table.length, table.position, table.readUnsignedByte()]).toEqual([3, 0, 7]);
    // Overwrites the first byte of one table. The next one still begins with 7, so instances do
    // not share their bytes.
    new Table().writeByte(1);
    expect(new Table().readUnsignedByte()).toBe(7);
    // With a linked picture the sizes passed in count for nothing: both 3 by 3 and 0 by 0 give the
    // size of the picture.
    expect([width, height]).toEqual([new Cover(3, 3).width, new Cover(0, 0).height]);
  });

  test('without a definition they are what the game asks for', () => {
    play(movie);
    // This movie links neither class, so the arguments decide: 3 by 4 gives the height 4, and
    // without arguments both are empty.
    expect([new Cover(3, 4).height, new Cover().width, new Table().length]).toEqual([4, 0, 0]);
    const bitmap = new (Bitmap as new (data: BitmapData, snapping: string, smoothing: boolean) => Bitmap)(
      new Cover(3, 4),
      'never',
      true,
    );
    expect([bitmap.width, bitmap.pixelSnapping, bitmap.smoothing]).toEqual([3, 'never', true]);
  });
});

class Crest extends SpriteAsset {
  static {
    gameClass(this, 'test::Crest');
  }
}

test('a sprite shows its first frame only, and an asset knows how large it came', () => {
  const clip = movie.clip(timeline => {
    const placed = timeline.place(box());
    timeline.frame();
    placed.change({ x: 50 });
    timeline.frame(4);
  });
  movie.link('test.Crest', clip);
  const { pass } = play(movie);
  const crest = new Crest();
  // Enough passes for a playing clip to get to the frames where the box is at 50. The sprite has
  // one frame, so its box stays at 0.
  pass(3);
  expect([crest.numChildren, crest.getChildAt(0)!.x, crest.__internal._totalFrames]).toEqual([1, 0, 1]);
  crest.addChild(new Shape()).graphics.drawRect(0, 0, 99, 99);
  // `width` follows the shape added just now, while `measuredWidth` keeps the 10 from when the
  // asset was made. The text names SpriteAsset, not the class derived from it.
  expect([crest.width, crest.measuredWidth, String(crest)]).toEqual([99, 10, '[object SpriteAsset]']);
});

test('unloading a movie takes what it gave, also what waits to come back', () => {
  movie.stage.place(box(), { name: 'shape' });
  const gone = movie.stage.place(movie.clip(timeline => timeline.place(movie.button({ up: box() }))));
  movie.stage.frame();
  gone.remove();
  const { root, swf, pass } = play(movie);
  pass();
  const { shape } = root as MovieClip & { shape: Shape };
  // With -1 no movie is meant: the clips are stopped, but tags and data stay. Just a uid from 0 up
  // that is the object's own makes it let go of them, as the second call does.
  root.__stopAllMovieClips(true, -1);
  expect([shape.__tag, root.__data]).toEqual([expect.anything(), swf]);
  root.__stopAllMovieClips(true, swf.uid!);
  expect([shape.__tag, root.__data, shape.__internal._graphics]).toEqual([null, null, null]);
  // The clip removed in the second frame waits in the pool with its button and is no longer a
  // child of the root. The count reaches 0 just when the unloading finds these two as well.
  expect(DisplayObjectInternal.sSWFUidUsage[swf.uid!]).toBe(0);
});

test('a video shows the picture that its ratio names', () => {
  const shown: string[] = [];
  // Stands in for the real video class, with a stream that notes which picture it is told to show.
  // push() returns the new length, so `> 0` makes the stub answer true.
  class Video extends showsTag(PublicShape, 'Video') {
    __attachedNetStream(): object {
      return {
        __getCharacterID: () => 7,
        __setFrameWithTag: (frames: readonly TagVideoFrame[], picture: uint) =>
          shown.push(`picture ${picture} of ${frames.length}`) > 0,
      };
    }
  }
  // Registered under the name of the instance class, so that the movie's video character is built
  // with the class above.
  register(Video, 'flash.__native.format.swf.instance::Video');
  const pictures = [0, 1].flatMap(number => tag(61, 7, 0, number, 0, 9));
  const show = tag(1);
  const definition = tag(60, 7, 0, 2, 0, 16, 0, 16, 0, 0, 2);
  const placed = [...tag(26, 0x02, 1, 0, 7, 0), ...show, ...tag(26, 0x11, 1, 0, 1, 0), ...show];
  const head = [0x46, 0x57, 0x53, 8, 0, 0, 0, 0, 0, 0, 21, 2, 0];
  const { root, pass } = play(Uint8Array.from([...head, ...definition, ...pictures, ...placed, ...tag(0)]));
  expect(root.getChildAt(0)).toBeInstanceOf(Video);
  pass();
  // One entry for each of the two frames: the picture changes with the placement, and none is
  // shown twice.
  expect(shown).toEqual(['picture 0 of 2', 'picture 1 of 2']);
});

test('movies that import each other are each asked once for a class', () => {
  const { swf: first } = play(movie);
  const second = load(movie.publish());
  // Each movie now imports the other, so a search that did not remember whom it had asked would go
  // back and forth without end for a name that neither has.
  first._tagsImportAssets.push({ getInstance: () => second } as TagImportAssets);
  second._tagsImportAssets.push({ getInstance: () => first } as TagImportAssets);
  expect([first.getSWFClass('nobody'), second.getSWFClass('nobody')]).toEqual([null, null]);
});

test('names and numbers for tools', () => {
  expect(convertClassName('flash.__native.format.swf.instance::DynamicText')).toBe('flash.text::TextField');
  expect(convertClassName('flash.__native.format.swf.instance::FontAsset')).toMatch(/FontAsset$/);
  expect(convertClassName('flash.display::Sprite')).toBe('flash.display::Sprite');
  // At least one digit follows the point, so 3 becomes 3.0, and two at most, so 0.125 is rounded
  // to 0.13. 1.5 gets no zero added.
  expect([3, 1.5, 0.125].map(value => ObjCUtils.num2str(value, true))).toEqual(['3.0f', '1.5f', '0.13f']);
});
