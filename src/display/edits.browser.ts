import { beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { Matrix } from '../core/geom/Matrix';
import { Rectangle } from '../core/geom/Rectangle';
import { Random } from '../core/utils/Random';
import { DropShadowFilter } from '../filters/DropShadowFilter';
import { BitmapData } from '../render2d/bitmap/BitmapData';
import { pixelsOf } from '../testing/picture';
import { loadDeviceFonts } from '../text/testing/fonts';
import { TextField } from '../text/TextField';
import { TextFormat } from '../text/TextFormat';
import { Bitmap } from './Bitmap';
import type { DisplayObject } from './DisplayObject';
import { moving } from './internal/moving';
import { Shape } from './Shape';
import { Sprite } from './Sprite';
import { Stage } from './Stage';
import { forget } from './testing/forget';
import { openStage } from './testing/page';
import { makeSymbol } from './testing/symbols';
import { box } from './testing/tree';

/*
 * The stage draws anew only what has changed. After every edit its picture must be the one that it would draw of the same tree
 * without remembering anything.
 */

const { stage, canvas, parent, frame } = openStage();
beforeAll(loadDeviceFonts);
beforeEach(() => {
  stage.removeChildren();
  stage.quality = 'high';
});

const below = (count: int): int => Random.value(count);
const rest = (): void => [1, 2, 3].forEach(frame);

/** How many pixels are other than in a picture drawn afresh. */
function countWrong(): int {
  const seen = pixelsOf(canvas).data;
  forget([stage], true);
  frame();
  const right = pixelsOf(canvas).data;
  let count = 0;
  for (let i = 0; i < seen.length; i += 4)
    if ([0, 1, 2].some(channel => Math.abs(seen[i + channel]! - right[i + channel]!) > 8)) count++;
  return count;
}

/** At once, not only when the page has kept still. */
function resize(width: number, height: number): void {
  Object.assign(parent.style, { width: `${width}px`, height: `${height}px` });
  stage.__layout.place(parent, 300);
}

const place = <T extends DisplayObject>(object: T, x: number, y: number): T => Object.assign(object, { x, y });
const square = (x = 0, y = 0, color = 0xff0000, size = 40): Bitmap =>
  place(new Bitmap(new BitmapData(size, size, false, color)), x, y);

function drawSquare(object: Shape | Sprite, x = 0, y = 0, color = 0x0000ff, alpha = 1): void {
  object.graphics.beginFill(color, alpha);
  object.graphics.drawRect(x, y, 64, 48);
}

function disc(): Shape {
  const shape = new Shape();
  shape.graphics.beginFill(0x0000ff);
  shape.graphics.drawEllipse(0, 0, 50, 50);
  return shape;
}

function label(): TextField {
  const text = new TextField();
  text.defaultTextFormat = new TextFormat('Arial', 30, 0x203040);
  return Object.assign(text, { text: 'Wave 3', width: 200, height: 60 });
}

/** What moves is smoothed, and no longer once it stands still. */
function comeToRest(cacheAsBitmap: boolean): () => void {
  const drawing = new Shape();
  drawing.graphics.beginFill(0x0000ff);
  drawing.graphics.drawCircle(40, 40, 30);
  stage.addChild(Object.assign(box(new Sprite(), box(new Sprite(), box(new Sprite(), drawing))), { cacheAsBitmap }));
  return () => {
    for (let i = 0; i < 4; i++) {
      drawing.x += 4.4;
      frame();
    }
  };
}

/** The parent of what masks another one is changed. */
function changeAround(mask: Bitmap, change: Partial<Sprite>): () => void {
  const parent = box(new Sprite(), mask);
  box(stage, parent, Object.assign(square(), { mask }));
  return () => Object.assign(parent, change);
}

/** Shows large pictures behind everything, one after the other. The atlas holds some 25 of them. */
function passBy(count: int): void {
  for (let i = 0; i < count; i++) {
    const picture = stage.addChildAt(square(0, 0, 0x010101 * i, 700), 0);
    picture.scaleX = picture.scaleY = 0.1;
    frame();
    stage.removeChild(picture);
  }
}

/** Changes in every frame, so that the others can't just be moved in the last picture. */
const blinking = square(0, 240);
function blink(): void {
  blinking.alpha = blinking.alpha === 1 ? 0.5 : 1;
  frame();
}

/** Each builds a scene and answers the edit. */
const cases: Record<string, () => () => void> = {
  // The first of all, since in a fresh atlas the new pictures take the places of the old ones.
  'the quality changes while something blinks': () => {
    for (let i = 0; i < 24; i++) {
      const drawing = stage.addChild(place(new Shape(), 60 * (i % 6), 60 * Math.floor(i / 6)));
      drawing.graphics.beginFill(0x0a0a00 * i + 0xff);
      drawing.graphics.drawEllipse(0, 0, 50, 50);
    }
    stage.addChild(blinking);
    return () => {
      stage.quality = 'low';
      for (let i = 0; i < 80; i++) blink();
    };
  },
  'a bitmap changes while one of those who show it is hidden': () => {
    const hidden = Object.assign(box(new Sprite(), square()), { cacheAsBitmap: true });
    const { bitmapData } = hidden.getChildAt(0) as Bitmap;
    box(stage, hidden, place(new Bitmap(bitmapData), 100, 0));
    return () => {
      hidden.visible = false;
      frame();
      bitmapData!.fillRect(new Rectangle(0, 0, 20, 20), 0xff00ff00);
      frame();
      hidden.visible = true;
    };
  },
  'a cached picture changes out of sight and comes back': () => {
    const far = square(0, 200);
    const holder = Object.assign(box(place(new Sprite(), 0, 120), square(), far), { cacheAsBitmap: true });
    stage.addChild(holder);
    return () => {
      far.bitmapData!.fillRect(new Rectangle(0, 0, 20, 20), 0xff00ff00);
      rest();
      holder.y = 0;
    };
  },
  'a picture moves out of sight, and its shadow in sight': () => {
    const far = square(0, 320);
    const holder = stage.addChild(box(new Sprite(), square(), far));
    return () => {
      holder.filters = [new DropShadowFilter(80, 270, 0, 1, 0, 0)];
      rest();
      for (let i = 0; i < 4; i++) {
        far.x += 8;
        frame();
      }
    };
  },
  'an object in a cached sprite becomes a mask': () => {
    const mask = square(20, 20);
    const masked = square();
    box(stage, Object.assign(box(new Sprite(), mask), { cacheAsBitmap: true }), masked);
    return () => (masked.mask = mask);
  },
  'the parent of a mask moves': () => changeAround(square(), { x: 16 }),
  'the parent of a mask grows': () => changeAround(square(0, 0, 0, 16), { scaleX: 2 }),
  'the parent of a mask scrolls': () => changeAround(square(), { scrollRect: new Rectangle(16, 0, 100, 100) }),
  'a masked object leaves its mask and comes back': () => {
    const masked = Object.assign(square(), { mask: stage.addChild(square(8, 8)) });
    const elsewhere = stage.addChild(place(new Sprite(), 100, 100));
    stage.addChild(masked);
    return () => {
      elsewhere.addChild(masked);
      rest();
      stage.addChild(masked);
    };
  },
  'a list scrolls in a cached window': () => {
    const list = box(new Sprite(), square(0, 0, 0xff0000), square(0, 40, 0x00ff00), square(0, 80, 0x0000ff));
    stage.addChild(Object.assign(box(place(new Sprite(), 50, 50), list), { cacheAsBitmap: true }));
    return () => (list.scrollRect = new Rectangle(0, 60, 40, 60));
  },
  'code draws on a symbol': () => {
    const symbol = stage.addChild(makeSymbol(new Sprite()));
    return () => drawSquare(symbol, 0, 20);
  },
  'code changes the pixels of a symbol': () => {
    const symbol = stage.addChild(makeSymbol(box(new Sprite(), square())));
    return () => (symbol.getChildAt(0) as Bitmap).bitmapData!.fillRect(new Rectangle(0, 0, 20, 20), 0xff00ff00);
  },
  'a symbol with a drawing of its own gets another child': () => {
    const symbol = stage.addChild(new Sprite());
    drawSquare(symbol, 0, 20);
    rest();
    makeSymbol(symbol);
    return () => symbol.addChild(square(100, 0));
  },
  'a cached symbol becomes a mask': () => {
    const mask = makeSymbol(stage.addChild(place(new Sprite(), 0, 8)));
    const masked = stage.addChild(square());
    return () => {
      mask.scrollRect = new Rectangle(4, 0, 60, 20);
      makeSymbol(mask);
      masked.mask = mask;
    };
  },
  'a cache ends under which transparent pictures overlap': () => {
    const holder = Object.assign(box(new Sprite(), square(), square(20, 20)), { cacheAsBitmap: true, alpha: 0.5 });
    stage.addChild(holder);
    return () => (holder.cacheAsBitmap = false);
  },
  'pictures come and go until the atlas gives away the places of old ones': () => {
    stage.addChild(box(place(new Sprite(), 200, 100), square(), square(50, 0, 0x00ff00)));
    return () => passBy(150);
  },
  'after a long rest the atlas gives away the places of old pictures': () => {
    stage.addChild(box(place(new Sprite(), 200, 100), square(), square(50, 0, 0x00ff00)));
    passBy(75);
    return () => {
      for (let i = 0; i < 200; i++) frame();
      passBy(75);
    };
  },
  'a drawing comes to rest between two pixels': () => comeToRest(false),
  'a drawing comes to rest between two pixels, deep in a cached sprite': () => comeToRest(true),
  'a cached picture is smoothed': () => {
    const picture = Object.assign(square(0, 0, 0, 8), { scaleX: 8, scaleY: 8, cacheAsBitmap: true });
    picture.bitmapData!.fillRect(new Rectangle(0, 0, 4, 4), 0xffff0000);
    stage.addChild(picture);
    return () => (picture.smoothing = true);
  },
  'the page changes its size': () => {
    box(stage, box(new Sprite(), square(), square(50, 0, 0x00ff00)));
    return () => resize(200, 300);
  },
  'more pictures than one buffer holds': () => {
    const { bitmapData } = square(0, 0, 0x00ff00, 2);
    const groups = Array.from({ length: 180 }, (_, i) =>
      box(
        place(new Sprite(), 2 * i, 0),
        ...Array.from({ length: 100 }, (_, j) => place(new Bitmap(bitmapData), 0, 2 * j)),
      ),
    );
    box(stage, ...groups);
    return () => {
      groups[90]!.y = 40;
      frame();
      stage.addChildAt(groups[170]!, 2);
      frame();
      groups[10]!.removeChildren(20);
      frame();
      stage.swapChildrenAt(3, 175);
    };
  },
  'an object comes into sight while others only move': () => {
    const [outside, inside] = [square(-100, 0), square(0, 100)];
    box(stage, box(new Sprite(), outside), inside);
    return () => {
      for (let i = 0; i < 6; i++) {
        inside.x += 8;
        outside.x += 16;
        frame();
      }
      outside.x = 8;
    };
  },
  'something moves in a hidden cached sprite': () => {
    const [hidden, seen] = [square(), square(0, 100)];
    const holder = Object.assign(box(new Sprite(), hidden, square(50)), { cacheAsBitmap: true });
    box(stage, holder, seen);
    return () => {
      holder.visible = false;
      rest();
      for (let i = 0; i < 4; i++) {
        hidden.y += 8;
        seen.x += 8;
        frame();
      }
      holder.visible = true;
    };
  },
  'one of two drawings comes to rest between two pixels': () => {
    const drawings = [0, 100].map(y => place(new Shape(), 0, y));
    for (const drawing of drawings) drawSquare(drawing);
    box(stage, ...drawings);
    return () => {
      for (let i = 0; i < 8; i++) {
        drawings[0]!.x += 8;
        if (i < 4) drawings[1]!.x += 4.4;
        frame();
      }
      drawings[0]!.x += 8;
    };
  },
  'a drawing grows while it moves': () => {
    const drawing = new Shape();
    drawing.graphics.beginFill(0x0000ff);
    drawing.graphics.drawCircle(30, 30, 8);
    stage.addChild(drawing);
    return () => {
      for (let i = 0; i < 6; i++) {
        drawing.x += 8;
        drawing.scaleX = drawing.scaleY += 0.6;
        frame();
      }
    };
  },
  'hundreds of pictures move, and their parents too': () => {
    const pictures = Array.from({ length: 600 }, (_, i) => square(8 * (i % 30), 8 * Math.floor(i / 30), 99 * i, 8));
    const parents = [0, 1, 2].map(i => box(new Sprite(), ...pictures.slice(200 * i, 200 * (i + 1))));
    box(stage, ...parents);
    return () => {
      for (let i = 0; i < 6; i++) {
        for (const picture of pictures.slice(100)) picture.x += 8;
        if (i > 2) parents[1]!.y += 8;
        frame();
      }
      // These have moved before, and stand still while the one above goes on.
      parents[2]!.x -= 16;
    };
  },
  'a drawing swings, and comes to rest in its own size': () => {
    const drawing = place(new Shape(), 100, 100);
    drawing.graphics.beginFill(0x0000ff);
    drawing.graphics.drawEllipse(0, 0, 60, 20);
    box(stage, drawing, blinking);
    return () => {
      for (const turn of [10, 25, 30, 20, 5, 0, -8, 0]) {
        Object.assign(drawing, { rotation: turn, scaleY: 1 + Math.abs(turn) / 200 });
        drawing.x += 2.4;
        blink();
      }
    };
  },
  'a sprite brings its own drawing into sight': () => {
    const sprite = box(new Sprite(), square());
    drawSquare(sprite, -120);
    box(stage, sprite, blinking);
    return () => {
      for (let i = 0; i < 10; i++) {
        sprite.x += 16;
        blink();
      }
    };
  },
  'a drawing is changed through what code has kept of it': () => {
    const sprite = stage.addChild(new Sprite());
    drawSquare(sprite);
    const { graphics } = sprite;
    return () => {
      graphics.beginFill(0xff0000);
      graphics.drawRect(100, 100, 40, 40);
      graphics.endFill();
    };
  },
  'a text keeps turning': () => {
    const text = stage.addChild(place(label(), 150, 100));
    return () => {
      for (let i = 0; i < 3; i++) {
        text.rotation += 30;
        frame();
      }
    };
  },
  'a text swings with the sprite that holds it': () => {
    const sprite = stage.addChild(place(box(new Sprite(), label()), 150, 100));
    return () => {
      for (let i = 0; i < 10; i++) {
        sprite.rotation += 7;
        frame();
      }
    };
  },
  'a text flips over': () => {
    const sprite = stage.addChild(box(place(new Sprite(), 150, 100), label()));
    return () => {
      sprite.scaleX = 0;
      rest();
      sprite.scaleX = 1;
    };
  },
  'a turned text gets its width back while something blinks': () => {
    const text = Object.assign(place(label(), 150, 100), { scaleX: 0, rotation: 50 });
    box(stage, text, blinking);
    return () => {
      for (let i = 0; i < 4; i++) blink();
      text.transform.matrix = new Matrix(1, 0, 0, 1, 150, 100);
      for (let i = 0; i < 4; i++) blink();
    };
  },
  'a scale-nine grid goes, and the panel becomes transparent': () => {
    const panel = Object.assign(box(new Sprite(), disc()), { scale9Grid: new Rectangle(15, 15, 20, 20), scaleX: 3 });
    stage.addChild(panel);
    return () => Object.assign(panel, { scale9Grid: null, alpha: 0.5 });
  },
  'a panel gets its scale-nine grid late': () => {
    const panel = stage.addChild(Object.assign(box(new Sprite(), disc()), { scaleX: 3 }));
    return () => (panel.scale9Grid = new Rectangle(15, 15, 20, 20));
  },
  'a cached drawing leaves a panel': () => {
    const drawing = Object.assign(disc(), { cacheAsBitmap: true });
    const panel = Object.assign(box(new Sprite(), drawing), { scale9Grid: new Rectangle(15, 15, 20, 20), scaleX: 2 });
    stage.addChild(Object.assign(box(new Sprite(), panel), { scaleX: 0.5 }));
    return () => stage.addChild(drawing);
  },
  'a panel in a turned parent has no width': () => {
    const panel = Object.assign(box(new Sprite(), disc()), { scale9Grid: new Rectangle(15, 15, 20, 20) });
    const parent = stage.addChild(place(box(new Sprite(), panel), 100, 100));
    parent.rotation = 30;
    return () => {
      panel.scaleX = 0;
      rest();
      panel.scaleX = 2;
    };
  },
  'a panel is photographed while it has no width': () => {
    const panel = Object.assign(box(new Sprite(), disc()), { scale9Grid: new Rectangle(15, 15, 20, 20) });
    stage.addChild(panel);
    return () => {
      panel.scaleX = 0;
      rest();
      const photograph = new BitmapData(64, 64);
      photograph.draw(panel);
      expect(photograph.getPixel(25, 25)).toBe(0x0000ff);
      panel.scaleX = 2;
    };
  },
  'a layer comes back without its eraser': () => {
    const [shown, eraser] = [disc(), Object.assign(place(disc(), 20, 0), { blendMode: 'erase' })];
    const layer = stage.addChild(Object.assign(box(new Sprite(), shown, eraser), { blendMode: 'layer' }));
    return () => {
      stage.removeChild(layer);
      rest();
      layer.removeChild(eraser);
      stage.addChild(layer);
    };
  },
  'a mask that stands nowhere plays': () => {
    const limb = square(0, 0, 0, 24);
    const mask = box(new Sprite(), limb);
    stage.addChild(square()).mask = mask;
    return () => {
      for (let i = 0; i < 4; i++) {
        limb.x += 4;
        frame();
      }
      limb.x += 4;
    };
  },
  'a cached picture multiplies what lies below it': () => {
    const blended = Object.assign(box(place(new Sprite(), 20, 30), square(38, 28)), { blendMode: 'multiply' });
    drawSquare(blended, 0, 0, 0x888800);
    const holder = Object.assign(box(new Sprite(), square(), blended), { cacheAsBitmap: true });
    stage.addChild(holder);
    return () => (holder.x = 20);
  },
};

/** Each happens to a square in a cached sprite while both are out of sight. */
const outOfSight: Record<string, (square: Bitmap) => unknown> = {
  'moves away': square => (square.x = 200),
  hides: square => (square.visible = false),
  'becomes transparent': square => (square.alpha = 0),
  leaves: square => square.parent!.removeChild(square),
  appears: square => (square.parent!.getChildAt(0)!.visible = true),
};
for (const [what, change] of Object.entries(outOfSight))
  cases[`in a cached sprite something ${what} out of sight`] = () => {
    const hidden = Object.assign(square(), { visible: false });
    const cached = Object.assign(box(new Sprite(), hidden, square(0, 50), square(70, 100)), { cacheAsBitmap: true });
    cached.x = -60;
    stage.addChild(cached);
    return () => {
      change(cached.getChildAt(1) as Bitmap);
      rest();
      cached.x = 0;
    };
  };

/** Each ends the need to draw everything where it can be read, which smooths no edges. */
const blendingEnds: Record<string, (square: Bitmap) => unknown> = {
  hides: square => (square.visible = false),
  leaves: square => square.parent!.removeChild(square),
  'looks like others again': square => (square.blendMode = 'normal'),
};
for (const [what, change] of Object.entries(blendingEnds))
  cases[`what was blended with all below it ${what}`] = () => {
    const blended = Object.assign(square(), { blendMode: 'difference' });
    const group = box(new Sprite(), blended, square(50));
    box(stage, Object.assign(square(100, 100), { rotation: 20 }), box(new Sprite(), group));
    return () => change(blended);
  };

/** Each happens to a picture that keeps moving. */
const inMotion: Record<string, (picture: Bitmap) => unknown> = {
  turned: picture => (picture.rotation = 90),
  stretched: picture => (picture.scaleY = 2),
  skewed: picture => (picture.transform.matrix = new Matrix(1, 0, 1, 1, 40, 80)),
  'given another parent': picture => place(stage.addChild(new Sprite()), 80, 0).addChild(picture),
  photographed: picture => new BitmapData(64, 64).draw(picture, new Matrix(1, 0, 0, 1, 8, 8)),
};
for (const [what, change] of Object.entries(inMotion))
  cases[`a moving picture is ${what}`] = () => {
    const picture = stage.addChild(square(100, 100));
    return () => {
      for (let i = 0; i < 4; i++) {
        picture.x += 8;
        frame();
      }
      change(picture);
      frame();
      picture.y += 8;
    };
  };

test.each(Object.entries(cases))('%s', (_, build) => {
  const edit = build();
  rest();
  edit();
  frame();
  expect(countWrong()).toBe(0);
});

test('what only moves needs no pass over the tree', () => {
  // Half of them are out of sight, and stay there.
  const pictures = Array.from({ length: 100 }, (_, i) => square(i < 50 ? 5 * i : 400 + i, 2 * i));
  const drawings = [0, 1].map(i => place(new Shape(), 0, 100 * i));
  for (const drawing of drawings) drawSquare(drawing);
  box(stage, box(new Sprite(), ...pictures), ...drawings);
  rest();
  const passes = vi.spyOn(stage.__internal, '__predraw');
  const move = (): void => {
    for (const object of [...drawings, ...pictures.slice(50)]) object.x += 4;
    pictures[below(50)]!.rotation += 90;
    frame();
  };
  // What is smoothed in motion takes two frames to be so.
  for (let i = 0; i < 3; i++) move();
  const before = passes.mock.calls.length;
  for (let i = 0; i < 5; i++) move();
  expect(passes.mock.calls.length - before).toBe(0);
  passes.mockRestore();
  expect(countWrong()).toBe(0);
});

test('what stands still is not drawn anew because others come and go', () => {
  const rain = stage.addChild(new Sprite());
  const crowd = Array.from({ length: 400 }, (_, i) => square(8 * (i % 20), 8 * Math.floor(i / 20), 99 * i, 8));
  stage.addChild(box(new Sprite(), ...crowd));
  const drop = new BitmapData(8, 8, false, 0x0000ff);
  const pass = (frames: int): void => {
    for (let i = 0; i < frames; i++) {
      for (let j = 0; j < 10; j++) rain.addChild(place(new Bitmap(drop), 8 * below(30), 8 * below(30)));
      while (rain.numChildren > 50) rain.removeChildAt(below(20));
      // Its picture is new in the atlas.
      if (i % 4 === 0) rain.addChild(square(8 * i, 0, i, 16));
      frame();
    }
  };
  pass(20);
  const draws = vi.spyOn(stage.__ctx.__render2D, 'drawImage');
  pass(40);
  expect(draws.mock.calls.length / 40).toBeLessThan(60);
  draws.mockRestore();
  expect(countWrong()).toBe(0);
});

test('while others move, what is on show is kept and what has gone is freed', () => {
  const cached = (y: int): Sprite => Object.assign(box(place(new Sprite(), 0, y), square()), { cacheAsBitmap: true });
  const [still, gone, picture, seen] = [cached(0), cached(50), square(100), square(0, 200)];
  const drawing = place(new Shape(), 200, 0);
  drawing.graphics.beginFill(0x0000ff);
  drawing.graphics.drawCircle(30, 30, 20);
  box(stage, still, gone, picture, drawing, seen);
  rest();
  const caches = (): unknown[] => [still.__internal._cache, drawing.graphics._cache];
  const before = caches();
  gone.visible = false;
  const march = (seconds: int): void => {
    for (let i = 0; i < seconds * stage.frameRate; i++) {
      seen.x = 8 * (i % 30);
      frame();
    }
  };
  march(5);
  expect(gone.__internal._cache).toBe(null);
  const passes = vi.spyOn(stage.__internal, '__predraw');
  march(5);
  expect(passes).not.toHaveBeenCalled();
  passes.mockRestore();
  expect(caches()).toEqual(before);
  expect(Stage.sFrameNumber - picture.bitmapData!._atlasEntry!._frame).toBeLessThanOrEqual(stage.frameRate);
  expect(countWrong()).toBe(0);
});

test('what code moves and nobody shows is forgotten while others move', () => {
  const seen = stage.addChild(square());
  for (let i = 0; i < 100; i++) {
    seen.x = 8 * (i % 30);
    for (let j = 1; j < 20; j++) new Sprite().x = j;
    frame();
  }
  expect(moving.count).toBeLessThan(500);
});
