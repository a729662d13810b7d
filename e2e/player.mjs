/** A player's eyes and hand on the game's page, whatever drives the browser, and the way that everybody goes first. */
import { setTimeout as sleep } from 'node:timers/promises';
import { patiently } from '../tools/patience.mjs';

/**
 * Tries until it works, for what is there only after some time.
 *
 * @template T
 * @param {() => Promise<T>} act
 * @param {() => string} complaint What is wrong when it never works.
 * @returns {Promise<T>}
 */
export const eventually = (act, complaint) =>
  patiently(async limitMs => {
    for (const end = Date.now() + limitMs; ; await sleep(50)) {
      try {
        const result = await act();
        if (result) return result;
      } catch (error) {
        if (Date.now() > end) throw error;
      }
      if (Date.now() > end) throw new Error(`${complaint()}, however long one waits.`);
    }
  });

/**
 * Runs in the page: what can be seen under these names, with its middle on the page. Clicks on it are counted from then on.
 *
 * @param {string} path
 * @returns {{ x: number, y: number, text?: string } | null}
 */
function find(path) {
  const stage = window.flash?.display.Stage.current;
  const names = path.split(' ');
  const search = (object, index) => {
    if (!object.visible) return null;
    const found = object.name === names[index];
    if (found && index === names.length - 1) return object;
    // What is in front comes first.
    for (let i = (object.numChildren ?? 0) - 1; i >= 0; i--) {
      const result = search(object.getChildAt(i), found ? index + 1 : index);
      if (result) return result;
    }
    return null;
  };
  const object = stage && search(stage, 0);
  if (!object) return null;
  window.countClick ??= () => (window.clicks = (window.clicks ?? 0) + 1);
  object.addEventListener('click', window.countClick);
  const { x, y, width, height } = object.getBounds(stage);
  const canvas = document.querySelector('canvas').getBoundingClientRect();
  const across = (x + width / 2) / stage.stageWidth;
  const down = (y + height / 2) / stage.stageHeight;
  // Upright phones show the game lying on its side.
  const isTurned = stage.stageWidth > stage.stageHeight && canvas.width < canvas.height;
  return {
    x: canvas.x + (isTurned ? 1 - down : across) * canvas.width,
    y: canvas.y + (isTurned ? across : down) * canvas.height,
    text: object.text,
  };
}

/**
 * Things are named by the instance names that lead to them, from the outside in: "save2 info".
 *
 * @param {object} browser
 * @param {(script: (value: any) => any, value?: unknown) => Promise<any>} browser.run Runs a function in the page.
 * @param {(x: number, y: number) => Promise<unknown>} browser.press
 */
export function playerOf({ run, press }) {
  const clicks = () => run(() => window.clicks ?? 0);

  /** Waits until it can be seen. @param {string} path */
  const see = path =>
    eventually(
      () => run(find, path),
      () => `nobody sees ${path}`,
    );

  /** Clicks in its middle until nothing is in the way: transitions cover everything for a second. @param {string} path */
  const click = async path => {
    const before = await clicks();
    const reach = async () => {
      if ((await clicks()) > before) return true;
      const place = await run(find, path);
      if (place) await press(place.x, place.y);
      return false;
    };
    await eventually(reach, () => `no click reaches ${path}`);
  };

  /**
   * Turns pages, with a button or by clicks on the middle of the screen, until something else can be seen.
   *
   * @param {string} path
   * @param {string} [button]
   */
  const turnTo = async (path, button) => {
    const [width, height] = await run(() => [innerWidth, innerHeight]);
    const turn = async () => {
      if (await run(find, path)) return true;
      await (button ? click(button) : press(width / 2, height / 2));
      return false;
    };
    await eventually(turn, () => `no page shows ${path}`);
  };

  /** Waits until a field shows this text. @param {string} path @param {string} text */
  const read = async (path, text) => {
    let found;
    const compare = async () => (found = (await run(find, path))?.text) === text;
    await eventually(compare, () => `${path} shows "${found}", not "${text}"`);
  };

  return {
    see,
    click,
    turnTo,
    read,

    /** From the title through story and lessons to the map, as somebody who is here for the first time. */
    goToMap: async () => {
      await click('btn_newgame');
      await click('save1');
      await click('btn_start');
      await click('hero2_select');
      await click('btn_start');
      await turnTo('tutorial_text_');
      await turnTo('btn_quit', 'btn_next');
      await click('btn_quit');
      // The map greets whoever comes for the first time.
      await click('btn_close');
    },

    /** From the map into a battle, and the first soldier onto the field. */
    goToBattle: async () => {
      await click('btn_mission');
      await click('quest1 info');
      await click('btn_go');
      await click('unit_1');
      await read('total', '1 / 8');
    },
  };
}
