/** `npm run sheets` draws every symbol with its labelled frames on contact sheets, in art/sheets/, for people to look through. */
import { beforeAll, test } from 'vitest';
import { commands } from 'vitest/browser';
import { construct } from '../../src/app/prepare';
import { Rectangle } from '../../src/core/geom/Rectangle';
import type { DisplayObject } from '../../src/display/DisplayObject';
import { Sprite } from '../../src/display/Sprite';
import { TreePicture } from '../../src/display/stage/TreePicture';
import { makeStage } from '../../src/display/testing/tree';
import { create } from '../../src/game/symbols/create';
import { symbols, timelineSymbols, type SymbolRow } from '../../src/game/symbols/contract';
import { definitionOf, gameHash } from '../../src/kernel/class';
import { codecReady } from '../../src/kernel/codec/start';
import { current } from '../../src/kernel/current';
import '../../src/main/classes';
import '../../src/main/libraries';
import { openDrawing, type TestContext } from '../../src/render2d/testing';
import type { MovieClip } from '../../src/swf/instance/MovieClip';
import { TextField } from '../../src/text/TextField';
import { effects } from './effects/effects';
import { icons } from './icons/icons';
import { lands } from './lands/lands';
import { scenes } from './scenes/scenes';
import { screens } from './screens/screens';
import { units } from './units/units';

const WIDTH = 1600;
/** Of the canvas on which each picture is drawn first. */
const HEIGHT = 512;
const BACKGROUND = 0x8a8fa8;
const GAP = 10;
const LETTERS = 16;
/** Higher pages are hard to look at. */
const PAGE = 1500;
/** What is only there to be hit would make everything else tiny. */
const boxes = /^(bodyBox|hitBox|rangeBox|areaclick|scrollmap)$/;

let drawing: TestContext;
beforeAll(async () => {
  await codecReady();
  drawing = openDrawing(2, WIDTH, HEIGHT, { isKept: true });
  await construct();
});

/**
 * Labelled frames with the middle of what follows each; all states of a clip that has no movement (of the three clips with the same
 * 240 items one shows them all); of other clips some frames at even distances.
 */
function framesOf(name: string, { frames, labels, scripts = '' }: SymbolRow): int[] {
  const isStill = scripts.startsWith('1-') && (frames < 240 || name === 'item_list_88');
  if (labels && !isStill) {
    const starts = [...new Set(Object.values(labels))];
    return starts.flatMap((start, i) => {
      const middle = (start + (starts[i + 1] ?? frames + 1)) >> 1;
      return middle > start ? [start, middle] : [start];
    });
  }
  const count = isStill ? frames : Math.min(frames, 8);
  return Array.from({ length: count }, (_, i) => 1 + Math.floor((i * (frames - 1)) / Math.max(1, count - 1)));
}

function make(name: string): DisplayObject {
  if (name in symbols) return create(name as keyof typeof symbols);
  return new (definitionOf<new () => DisplayObject>(`${gameHash}.Thornwatch_fla::${name}`)!)();
}

/** Texts that the game writes show their names. */
function fillTexts(object: DisplayObject): void {
  if (object instanceof TextField && !object.text) object.text = object.name!;
  else if (object instanceof Sprite) for (let i = 0; i < object.numChildren; i++) fillTexts(object.getChildAt(i)!);
}

function boundsOf(object: DisplayObject): Rectangle {
  if (!(object instanceof Sprite)) return object.getBounds(object);
  const bounds = new Rectangle();
  for (let i = 0; i < object.numChildren; i++) {
    const child = object.getChildAt(i)!;
    if (!boxes.test(child.name ?? '')) bounds.copyFrom(bounds.union(child.getBounds(object)));
  }
  return bounds;
}

interface Cell {
  label: string;
  object: DisplayObject;
  bounds: Rectangle;
  scale: number;
  x: number;
  y: number;
  width: number;
  height: number;
}

/** Puts the pictures of symbols in rows, and the rows on pages. */
function arrange(names: readonly string[]): Cell[][] {
  const rows: Record<string, SymbolRow> = { ...symbols, ...timelineSymbols };
  const pages: Cell[][] = [[]];
  let [x, y, rowHeight] = [GAP, GAP, 0];
  for (const name of names) {
    const shown = framesOf(name, rows[name]!).map(frame => {
      const object = make(name);
      if (frame > 1) (object as MovieClip).gotoAndStop(frame);
      fillTexts(object);
      return { frame, object, bounds: boundsOf(object) };
    });
    const tallest = Math.max(...shown.map(({ bounds }) => bounds.height));
    const widest = Math.max(...shown.map(({ bounds }) => bounds.width));
    const scale = Math.min(2, Math.max(0.5, 160 / tallest), (HEIGHT - LETTERS) / tallest, (WIDTH - 2 * GAP) / widest);
    for (const { frame, object, bounds } of shown) {
      const label = frame > 1 ? `${frame}` : name;
      const width = Math.max(bounds.width * scale, 8 * label.length);
      const height = bounds.height * scale + LETTERS;
      if (x + width > WIDTH - GAP) [x, y, rowHeight] = [GAP, y + rowHeight + GAP, 0];
      if (y + height > PAGE) {
        pages.push([]);
        [x, y, rowHeight] = [GAP, GAP, 0];
      }
      pages[pages.length - 1]!.push({ label, object, bounds, scale, x, y, width, height });
      x += width + GAP;
      rowHeight = Math.max(rowHeight, height);
    }
  }
  return pages;
}

test.each(Object.entries({ units, effects, lands, screens, scenes, icons }))('%s', async (family, programs) => {
  for (const [page, cells] of arrange(Object.keys(programs)).entries()) {
    const sheet = draw(cells).toDataURL('image/png').split(',')[1]!;
    await commands.writeFile(`art/sheets/${family}-${page + 1}.png`, sheet, 'base64');
  }
});

function draw(cells: readonly Cell[]): HTMLCanvasElement {
  const height = Math.max(...cells.map(cell => cell.y + cell.height)) + GAP;
  const sheet = Object.assign(document.createElement('canvas'), { width: WIDTH, height });
  const pen = sheet.getContext('2d')!;
  pen.fillStyle = `#${BACKGROUND.toString(16)}`;
  pen.fillRect(0, 0, WIDTH, height);
  pen.fillStyle = '#fff';
  pen.font = '12px sans-serif';
  for (const { label, object, bounds, scale, x, y, width, height: cellHeight } of cells) {
    const { context } = current;
    const { stage } = makeStage();
    current.context = context;
    const holder = new Sprite();
    holder.scaleX = holder.scaleY = scale;
    holder.x = -bounds.x * scale;
    holder.y = -bounds.y * scale;
    holder.addChild(object);
    stage.addChild(holder);
    drawing.ctx.batchStart();
    new TreePicture().update(drawing.ctx, stage.__internal, 0xff000000 + BACKGROUND);
    pen.drawImage(drawing.canvas, 0, 0, width, cellHeight - LETTERS, x, y + LETTERS, width, cellHeight - LETTERS);
    pen.fillText(label, x, y + 12);
    stage.removeChild(holder);
  }
  return sheet;
}
