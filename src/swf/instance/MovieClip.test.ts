/*
 * Plays small authored movies and checks how clips move their playheads, run frame scripts, keep
 * or replace their children, and construct the classes linked to symbols. In most tests playClip
 * puts one clip in the first frame of the main timeline, and pass() then moves the movie on by a
 * number of frames. The movie and the character dot are made anew before each test, and some tests
 * reckon the ids of later characters from that of dot. The log of the Hero class is shared by the
 * module, so whoever reads it empties it with splice.
 */
import { beforeEach, describe, expect, test, vi } from 'vitest';
import { MorphShape } from '../../display/MorphShape';
import { Sprite as PlainSprite } from '../../display/Sprite';
import { timelineObjects } from '../../display/stage/timelines';
import { Event } from '../../events/Event';
import { closure, gameClass } from '../../kernel/class';
import type { Character } from '../author/Character';
import { Movie } from '../author/Movie';
import type { Timeline } from '../author/Timeline';
import { play, type Player } from '../testing/play';
import { MOVE } from '../tags/TagPlaceObject';
import { MovieClip } from './MovieClip';

/**
 * Named children and properties set by the game are not known to the compiler, so a clip may be
 * asked for any name here.
 */
type Clip = MovieClip & Record<string, any>;

let movie: Movie;
let dot: Character;
beforeEach(() => {
  movie = new Movie({ width: 100, height: 100, frameRate: 21 });
  dot = movie.shape(pen => pen.fill(0xff).rect(0, 0, 10, 10));
});

/** Plays a movie whose main timeline shows one clip, "clip". */
function playClip(fill: (clip: Timeline) => unknown, isOnStage = true): Player & { clip: Clip } {
  // No frame comes before the clip, so it is there as soon as play() returns, standing in its own
  // first frame.
  movie.stage.place(movie.clip(fill), { name: 'clip' });
  const player = play(movie, isOnStage);
  return { ...player, clip: (player.root as Clip).clip };
}
const frames = (count: uint) => (clip: Timeline) => clip.frame(count);

describe('the playhead', () => {
  test('goes round', () => {
    const { clip, pass } = playClip(frames(3));
    // The pass comes before the look, so the list begins with frame 2; the first frame was over
    // when play() returned.
    const seen = Array.from({ length: 5 }, () => (pass(), clip.currentFrame));
    expect(seen).toEqual([2, 3, 1, 2, 3]);
    expect([clip.totalFrames, clip.framesLoaded, clip.isPlaying]).toEqual([3, 3, true]);
  });

  // Each frame() closes the frame before it: frame 1 has no label, frame 2 has both "Walk" and
  // "run", frame 4 has "2.5", and the clip ends with frame 5.
  const labelled = (clip: Timeline): unknown => clip.frame().label('Walk').label('run').frame(2).label('2.5').frame(2);
  // Numbers outside of the clip are brought into it: -4 and 0 give 1, and 9 gives 5. A string of
  // digits counts as a number, but 2.5 is looked up as the label "2.5" and leads to frame 4, not
  // to frame 2.
  test.each<[unknown, int]>([
    [3, 3],
    ['3', 3],
    ['', 1],
    [0, 1],
    [-4, 1],
    [9, 5],
    [true, 1],
    ['Walk', 2],
    ['run', 2],
    [2.5, 4],
  ])('gotoAndStop(%j) goes to frame %i of 5', (frame, expected) => {
    const { clip, pass } = playClip(labelled);
    clip.gotoAndStop(frame as int);
    // Two more frames go by, to show that the clip stands still where it was sent.
    pass(2);
    expect(clip.currentFrame).toBe(expected);
  });

  // Labels differ by case, so "walk" does not find "Walk". The names "constructor" and "__proto__"
  // would be found if labels were looked up in a plain object with its prototype.
  test.each(['walk', 'constructor', '__proto__', 1.5, null, undefined])('there is no label %j', frame => {
    const { clip } = playClip(labelled);
    // Away from frame 1, so that a failed jump that moved the playhead after all would be noticed.
    clip.gotoAndStop(3);
    expect(() => clip.gotoAndPlay(frame as string)).toThrow(
      expect.objectContaining({ errorID: 2109, message: `Frame label ${frame} not found.` }),
    );
    expect(clip.currentFrame).toBe(3);
  });

  test('tells its labels and its scene', () => {
    const { clip } = playClip(labelled);
    clip.gotoAndStop(3);
    // currentLabel reaches back to the last label at or before the playhead, while
    // currentFrameLabel looks at the frame itself, and frame 3 has none. In frame 2, which has
    // two, the former gives the last and the latter the first.
    expect([clip.currentLabel, clip.currentFrameLabel]).toEqual(['run', null]);
    clip.prevFrame();
    expect([clip.currentLabel, clip.currentFrameLabel]).toEqual(['run', 'Walk']);
    expect(clip.currentLabels.map(({ name, frame }) => `${name} ${frame}`)).toEqual(['Walk 2', 'run 2', '2.5 4']);
    expect(clip.currentScene).toMatchObject({ name: null, numFrames: 5 });
  });
});

describe('frame scripts', () => {
  test('run once for each arrival, at the end of the frame, and not for a number beyond the last one', () => {
    const { clip, pass } = playClip(frames(3));
    const log: string[] = [];
    // Scripts are given by an index from 0, but frames are counted from 1: index 1 logs "script
    // 2".
    for (let i = 0; i < 3; i++) clip.addFrameScript(i, () => log.push(`script ${i + 1}`));
    clip.addEventListener(Event.ENTER_FRAME, () => log.push('enter'));
    const next = (): string[] => (pass(), log.splice(0));
    expect(next()).toEqual(['script 2']);
    // Both jumps happen between two passes. Nothing runs at once, and at the end of the next frame
    // only the script of the last arrival does, so "script 1" is missing.
    clip.gotoAndStop(1);
    clip.gotoAndStop(2);
    expect(log).toEqual([]);
    expect(next()).toEqual(['script 2']);
    // A stopped clip with nothing left to run is no longer among the objects that are moved on
    // with each frame.
    expect(timelineObjects.has(clip)).toBe(false);
    expect(next()).toEqual([]);
    // The clip lands on its last frame, 3, yet the script there stays silent, as the number asked
    // for was beyond it.
    clip.gotoAndStop(99);
    expect([next(), clip.currentFrame]).toEqual([[], 3]);
    // The clip plays again, so the pass first takes it from 2 to 3 and the script of frame 2 is
    // left out. The pass after that goes round to 1.
    clip.gotoAndPlay(2);
    expect([next(), next()]).toEqual([['script 3'], ['script 1']]);
  });

  test('may go on to other frames; circles end', () => {
    const { clip, pass } = playClip(frames(4));
    const log: int[] = [];
    const visit = (frame: int, next: int) => () => {
      log.push(frame);
      clip.gotoAndStop(next);
    };
    // The pass leads to frame 2, whose script goes to 4, whose script goes to 3. There is no
    // script there, so the chain ends within one pass, with 2 and 4 in the log.
    clip.addFrameScript(1, visit(2, 4), 3, visit(4, 3));
    pass();
    expect([log.splice(0), clip.currentFrame]).toEqual([[2, 4], 3]);
    // Now 3 leads to 4 and 4 to 3. The test asks only that the circle is cut short, not after how
    // many rounds.
    clip.addFrameScript(2, visit(3, 4));
    clip.gotoAndStop(4);
    pass();
    expect(log.length).toBeLessThan(10);
  });

  test('of a clip that leaves the timeline with its new frame do not run', () => {
    // The inner clip is shown in frames 1 and 2 and removed in frame 3. The second pass would
    // bring it to its own frame 3, but that same pass takes it away, so its last script must not
    // run.
    const { clip, pass } = playClip(timeline => {
      const inner = timeline.place(movie.clip(frames(3)), { name: 'inner' });
      timeline.frame(2);
      inner.remove();
      timeline.frame();
    });
    const log: int[] = [];
    clip.inner.addFrameScript(
      1,
      () => log.push(2),
      2,
      () => log.push(3),
    );
    pass(2);
    expect(log).toEqual([2]);
  });

  test('that throw are reported, and the others run', () => {
    const { clip, pass, stage } = playClip(frames(2));
    const report = vi.fn(() => true);
    Object.assign(stage, { __handleError: report });
    const error = new Error('script');
    const other = vi.fn();
    // Both scripts have index 1. The second does not replace the first, and runs although the
    // first throws.
    clip.addFrameScript(
      1,
      () => {
        throw error;
      },
      1,
      other,
    );
    pass();
    expect(report).toHaveBeenCalledExactlyOnceWith(error);
    expect(other).toHaveBeenCalledOnce();
  });
});

describe('a clip that plays off the stage', () => {
  const start = (): Player & { clip: Clip } => {
    const player = playClip(clip => {
      const placed = clip.place(dot, { name: 'dot' });
      // The change belongs to the frame that is closed after it, so in frame n the dot stands at x
      // = n. The tests can thus tell whether the children have caught up with the playhead.
      for (let x = 1; x <= 10; x++) {
        placed.change({ x });
        clip.frame();
      }
    }, false);
    player.clip.speed = 5;
    // Long enough for the clip to be put to rest, which the first test below makes sure of.
    player.pass(30);
    return player;
  };

  test.each<[string, (clip: Clip) => unknown]>([
    ['its frame', clip => clip.currentFrame],
    ['its children', clip => clip.numChildren],
    ['a named child', clip => clip.dot],
    ['a property of the game', clip => clip.speed],
  ])('rests until somebody looks at %s, and is then where it would be', (_, look) => {
    const { clip, pass } = start();
    expect(timelineObjects.has(clip)).toBe(false);
    // Read from the internals, because a look at currentFrame would wake the clip.
    const { _currentFrame: stale } = clip.__internal;
    const script = vi.fn();
    // The script goes on the frame where the clip ought to be after 25 passes. From frame 1 that
    // is index (0 + 25) % 10 = 5, which is frame 6.
    clip.addFrameScript((stale - 1 + 25) % 10, script);
    pass(25);
    look(clip);
    expect([clip.__internal._currentFrame, clip.dot.x, clip.speed]).toEqual([
      ((stale - 1 + 25) % 10) + 1,
      ((stale - 1 + 25) % 10) + 1,
      5,
    ]);
    // Catching up runs the script of the frame that is reached, and runs it once, though the clip
    // has gone round more than twice.
    expect(script).toHaveBeenCalledOnce();
    expect(timelineObjects.has(clip)).toBe(true);
  });

  test('is in the right frame when it hears of the stage', () => {
    const { clip, root, stage, pass } = start();
    const before = clip.__internal._currentFrame;
    pass(3);
    let seen = 0;
    // The listener reads the internal frame too: the public getter could bring the clip up to date
    // by itself and hide that it was late.
    clip.addEventListener(Event.ADDED_TO_STAGE, () => (seen = clip.__internal._currentFrame));
    stage.addChild(root);
    expect(seen).toBe(((before - 1 + 3) % 10) + 1);
  });

  test.each([true, false])('goes on while what it masks is seen, which came to the stage before that: %s', isBefore => {
    const { clip, root, stage, pass } = start();
    const before = clip.__internal._currentFrame;
    pass(3);
    const masked = new PlainSprite();
    if (isBefore) stage.addChild(masked);
    // The root is not put on the stage itself; it counts as seen only as the mask of something
    // that is. From frame 1, the 3 passes at rest and the 24 after them lead to frame (0 + 27) %
    // 10 + 1 = 8.
    masked.mask = root;
    stage.addChild(masked);
    pass(24);
    expect(clip.__internal._currentFrame).toBe(((before - 1 + 3 + 24) % 10) + 1);
  });
});

describe('children', () => {
  test('that code adds keep their places', () => {
    const { clip, pass } = playClip(timeline => {
      timeline.place(dot);
      const second = timeline.place(dot);
      timeline.frame();
      second.remove();
      timeline.frame();
    });
    const own = new PlainSprite();
    clip.addChildAt(own, 0);
    // Frame 2 has one dot and frame 1 has two. With the sprite of the code below them that makes 2
    // and 3 children in turn.
    for (const count of [2, 3, 2, 3]) {
      pass();
      expect([clip.getChildIndex(own), clip.numChildren]).toEqual([0, count]);
    }
    clip.swapChildrenAt(0, 1);
    // Two passes go once round, back to frame 1, so the second dot has left and come back while
    // the sprite kept its new place.
    pass(2);
    expect(clip.getChildIndex(own)).toBe(1);
    clip.removeChild(own);
    pass(2);
    expect(clip.numChildren).toBe(2);
  });

  test('that code removes come back with the next frame; those that it puts elsewhere stay there', () => {
    const { clip, pass, stage } = playClip(timeline => {
      timeline.place(dot, { name: 'a' });
      timeline.place(dot, { name: 'b' });
      timeline.frame(3);
    });
    const { a, b } = clip;
    clip.removeChild(a);
    stage.addChild(b);
    pass();
    expect([a.parent, b.parent, clip.numChildren]).toEqual([clip, stage, 1]);
    // Going back to the first frame places "b" again. The old one belongs to the stage now, so the
    // clip gets another object under that name.
    clip.gotoAndStop(1);
    expect([b.parent, clip.numChildren, clip.b === b]).toEqual([stage, 2, false]);
  });

  test('that code shows after they have left the timeline are its own', () => {
    const { clip, pass } = playClip(timeline => {
      const a = timeline.place(dot, { name: 'a' });
      timeline.frame();
      a.remove();
      timeline.frame();
    });
    const { a } = clip;
    pass();
    // By now the timeline has let go of this object. Once the code has added it, the timeline
    // makes a new one for "a" in frame 1, which gives 2 children there and 1 in frame 2.
    clip.addChildAt(a, 0);
    for (const count of [2, 1, 2, 1]) {
      pass();
      expect([clip.getChildIndex(a), clip.numChildren, clip.a === a]).toEqual([0, count, false]);
    }
  });

  test('that leave many clips do not all wait to come back', () => {
    const shapes = Array.from({ length: 100 }, () => movie.shape(pen => pen.fill(1).rect(0, 0, 1, 1)));
    const clip = movie.clip(timeline => {
      for (const shape of shapes) {
        // One depth for all, so each frame shows a single shape and leaves the one before it
        // waiting for its next turn.
        const placed = timeline.place(shape, { depth: 1 });
        timeline.frame();
        placed.remove();
      }
    });
    for (let i = 0; i < 250; i++) movie.stage.place(clip);
    const { root, pass } = play(movie);
    pass(150);
    const clips = Array.from({ length: 250 }, (_, i) => root.getChildAt(i) as Clip);
    expect(new Set(clips.map(({ numChildren }) => numChildren))).toEqual(new Set([1]));
    // If every absent shape waited, 250 clips with 99 each would hold 24,750 objects. The pools
    // must stay below that, and each clip must still show its one shape.
    expect(clips.reduce((sum, { _objectPool }) => sum + _objectPool.size, 0)).toBeLessThan(21_000);
  });

  test('keep what code has done to them, until another tag decides', () => {
    const { clip, pass } = playClip(timeline => {
      const moved = timeline.place(dot, { name: 'moved' });
      const hidden = timeline.place(dot, { name: 'hidden', visible: true });
      for (let x = 1; x < 4; x++) {
        timeline.frame();
        moved.change({ x, alpha: x / 10 });
      }
      hidden.change({ visible: true });
      timeline.frame();
    });
    clip.moved.rotation = 30;
    clip.hidden.visible = false;
    pass(2);
    // Setting the rotation is enough to end the hold of the timeline on the whole placement: by
    // frame 3 its tags ask for x = 2 and alpha = 0.2, but the child stays at 0 and 1.
    expect([clip.moved.x, clip.moved.alpha, clip.moved.rotation, clip.hidden.visible]).toEqual([0, 1, 30, false]);
    // Frame 4 has a tag that sets the visibility itself, and this one wins over the code.
    pass();
    expect(clip.hidden.visible).toBe(true);
  });

  test('that code has hidden are seen again when a tag gives them another name', () => {
    const { clip, pass } = playClip(timeline => {
      const { depth } = timeline.place(dot, { name: 'first' });
      // A move at the same depth keeps the object there and gives it a new name, so "second" must
      // be the very child that was "first".
      timeline.frame().__place(depth, {}, { flags: MOVE, name: 'second', whole: {} });
    });
    const { first } = clip;
    first.visible = false;
    pass();
    expect([clip.second === first, first.visible]).toEqual([true, true]);
  });

  test('with the names of members of the runtime leave those alone', () => {
    const names = ['x', 'stop', 'constructor', '__proto__', '__internal', 'hero'];
    const { clip } = playClip(timeline => names.map(name => timeline.place(dot, { name })));
    // Only "hero" becomes a property of the clip. The other children can still be found with
    // getChildByName, but must not cover what the runtime has under their names.
    expect([clip.x, clip instanceof MovieClip, clip.hero.name]).toEqual([0, true, 'hero']);
    expect(names.every(name => clip.getChildByName(name)?.name === name)).toBe(true);
    clip.stop();
  });

  test('a mask covers the depths up to its own limit', () => {
    const { clip } = playClip(timeline => {
      timeline.mask(dot, {}, () => [timeline.place(dot), timeline.place(dot)]);
      timeline.place(dot);
    });
    const internals = [0, 1, 2, 3].map(i => clip.getChildAt(i)!.__internal);
    // The mask lies at index 0 and covers the two dots placed within its callback. The last dot
    // lies beyond its limit and has no mask.
    expect(internals.map(({ __mask }) => __mask && clip.getChildIndex(__mask))).toEqual([null, 0, 0, null]);
    expect(internals.map(internal => internal.__isMaskingLayer())).toEqual([true, false, false, false]);
  });

  test('a morph shows its ratio from the first look on, also when it is placed again within a frame', () => {
    const morph = movie.morph(
      pen => pen.fill(1).rect(0, 0, 10, 10),
      pen => pen.fill(1).rect(0, 0, 20, 20),
    );
    const { clip } = playClip(timeline => {
      timeline.frame();
      const placed = timeline.place(morph, { ratio: 0.5, depth: 3 });
      timeline.frame();
      placed.remove();
      // Frame 3 removes the morph and places it again at the same depth. The ratio must be the new
      // 0.25, not the 0.5 left from frame 2.
      timeline.place(morph, { ratio: 0.25, depth: 3 });
      timeline.frame();
    });
    const ratios = [2, 3].map(frame => {
      clip.gotoAndStop(frame);
      return (clip.getChildAt(0) as MorphShape).__internal.__currentRatio;
    });
    expect(ratios.map(ratio => ratio.toFixed(2))).toEqual(['0.50', '0.25']);
  });
});

/** A symbol's class, as the game writes them. */
const log: string[] = [];
/**
 * Writes down in what state its constructor finds it. By the time super() returns, the child
 * "sword" and the parent must be there, since scripts of symbols use them at once.
 */
class Hero extends MovieClip {
  static {
    gameClass(this, 'test::Hero');
  }
  declare sword: MovieClip;
  strength = 10;

  constructor() {
    super();
    log.push(`born with ${this.sword.name}, ${this.parent ? 'placed' : 'alone'}, ${this.stage ? 'on' : 'off'} stage`);
    this.addFrameScript(0, closure(this, 'frame1'));
    this.addEventListener(Event.ADDED, closure(this, 'added'));
  }
  frame1(): void {
    log.push('frame 1');
  }
  added(event: Event): void {
    // The event bubbles, so the listener also hears of children added below. Only the arrival of
    // the hero itself is logged.
    if (event.target === this) log.push('added');
  }
}

describe('classes of symbols', () => {
  test('find everything in place, and begin anew each time the timeline shows them', () => {
    const sword = movie.clip(timeline => timeline.place(dot));
    movie.link(
      'test.Hero',
      movie.clip(timeline => timeline.place(sword, { name: 'sword' })),
    );
    // Ids are given in order, and the linked clip is made right after the sword.
    const hero = { id: sword.id + 1 };
    const { clip, pass } = playClip(timeline => {
      const placed = timeline.place(hero, { name: 'hero', x: 7 });
      timeline.frame();
      placed.remove();
      timeline.frame();
    });
    // The first hero is made before the root is on the stage; the one constructed again later
    // finds the stage there.
    expect(log.splice(0)).toEqual(['born with sword, placed, off stage', 'added', 'frame 1']);
    const first = clip.hero as Hero & Record<string, unknown>;
    expect(first).toBeInstanceOf(Hero);
    first.strength = 3;
    first.note = 'mine';
    first.x = 50;
    first.addChild(new PlainSprite());
    pass();
    expect([clip.hero, first.parent, clip.numChildren]).toEqual([undefined, null, 0]);
    pass();
    expect(clip.hero).toBe(first);
    // The same object has gone through its constructor again: the field is back at 10, the
    // property added by the code and the extra sprite are gone, and x is the 7 of the timeline.
    expect([first.strength, first.note, first.x, first.numChildren]).toEqual([10, undefined, 7, 1]);
    expect(log.splice(0)).toEqual(['born with sword, placed, on stage', 'added', 'frame 1']);
  });

  test('may send their parent elsewhere while they are made', () => {
    class Guide extends MovieClip {
      static {
        gameClass(this, 'test::Guide');
      }
      constructor() {
        super();
        // Runs while frame 2 is still being built: "second" comes after the guide in that frame
        // and is not placed yet. It must appear all the same, and once only, next to "third" from
        // frame 3.
        (this.parent as MovieClip).gotoAndStop(3);
      }
    }
    movie.link(
      'test.Guide',
      movie.clip(timeline => timeline.place(dot)),
    );
    const guide = { id: dot.id + 1 };
    expect(Guide).toBeDefined();
    const { clip, pass } = playClip(timeline => {
      timeline.frame();
      timeline.place(guide, { name: 'guide' });
      timeline.place(dot, { name: 'second' });
      timeline.frame();
      timeline.place(dot, { name: 'third' });
      timeline.frame();
    });
    pass();
    expect([clip.currentFrame, clip.numChildren, clip.third.name]).toEqual([3, 3, 'third']);
    pass(2);
    expect([clip.currentFrame, clip.numChildren]).toEqual([3, 3]);
  });

  test('a clip that shows itself, or another that does, is left out there', () => {
    vi.spyOn(console, 'warn').mockImplementation(() => {});
    // Ids are reckoned ahead, so that the first clip can place the second before that one is made.
    const [first, second] = [dot.id + 1, dot.id + 2];
    movie.clip(timeline => [timeline.place({ id: second }), timeline.place({ id: first })]);
    movie.clip(timeline => timeline.place({ id: first }));
    movie.stage.place({ id: first }, { name: 'clip' });
    const { clip } = play(movie).root as Clip;
    // The first clip shows the second but not itself. Within it, the second would show the first
    // again, so it stays empty. Each omission gives one warning.
    expect([clip.numChildren, clip.getChildAt(0).numChildren]).toEqual([1, 0]);
    expect(console.warn).toHaveBeenCalledTimes(2);
  });

  test('a few clips within clips cannot stand for billions', () => {
    vi.spyOn(console, 'warn').mockImplementation(() => {});
    let inner = dot;
    for (let level = 0; level < 8; level++) {
      // Keeps the clip of this level apart from the variable that is assigned anew, so the
      // callback places the right one whenever it is run.
      const part = inner;
      inner = movie.clip(timeline => {
        // Eight levels of 20 would make 20 to the power of 8, or 25.6 billion, objects at the
        // innermost level from just nine characters.
        for (let i = 0; i < 20; i++) timeline.place(part);
        timeline.frame(2);
      });
    }
    movie.stage.place(inner);
    const { root, pass } = play(movie);
    const count = (clip: Clip): uint => {
      let objects = 1;
      // A shape has no children to count, so it stands for one object.
      for (let i = 0; i < (clip.numChildren ?? 0); i++) objects += count(clip.getChildAt(i) as Clip);
      return objects;
    };
    pass(2);
    expect(count(root as Clip)).toBeLessThan(100_000);
    expect(console.warn).toHaveBeenCalledOnce();
  });

  test('a movie goes on for ever, as long as what it has made goes again', () => {
    const crowd = movie.clip(timeline => {
      for (let i = 0; i < 5000; i++) timeline.place(dot);
    });
    const { root, swf, pass } = play(movie);
    // The rounds make 75,000 dots in all, but only one crowd is shown at a time. Each must be
    // complete, so what was removed may not count against those that follow.
    for (let frame = 0; frame < 15; frame++) {
      const clip = root.addChild(swf.newDisplayObject(crowd.id)!) as Clip;
      expect(clip.numChildren).toBe(5000);
      root.removeChildren();
      pass();
    }
  });
});
