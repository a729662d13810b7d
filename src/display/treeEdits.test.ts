/*
 * Runs one long random test of the display tree against a simple model of it. `edit` changes the
 * tree, the listeners set by `listen` update the counts in `heard` and sometimes call `edit`
 * again, and `check` compares lists, links and counts once the outermost edit is over. The
 * listeners must be in place before the first edit, because the counts start from objects without
 * parent or stage.
 */
import { beforeEach, expect, test } from 'vitest';
import { Random } from '../core/utils/Random';
import { Event } from '../events/Event';
import { current } from '../kernel/current';
import type { DisplayObjectContainer } from './DisplayObjectContainer';
import { Sprite } from './Sprite';
import { makeStage } from './testing/tree';

beforeEach(() => void makeStage());

/** What an object has heard about itself. */
interface Heard {
  /**
   * One up for each `added`, one down for each `removed`; between outer edits it must be 0 or 1.
   */
  parents: int;
  isOnStage: boolean;
}

/**
 * Edits a forest at random, often from inside the listeners of another edit. Afterwards every object must be in one list at
 * most, know its parent and stage, and have heard of each change once.
 */
test('100,000 random edits, many of them by listeners, leave a sound tree', () => {
  // A fixed seed repeats the same run, so the edit number in a failure leads back to the same
  // spot.
  Random.seed(20);
  const below = (count: int): int => Random.value(count);
  const stage = current.stage as DisplayObjectContainer;
  const objects = Array.from({ length: 40 }, () => new Sprite());
  const heard = new Map<Sprite, Heard>(objects.map(object => [object, { parents: 0, isOnStage: false }]));
  const containers: DisplayObjectContainer[] = [stage, ...objects];
  let edits = 0;
  let events = 0;
  let depth = 0;

  function edit(): void {
    edits++;
    const object = objects[below(objects.length)]!;
    // One time in four the stage is chosen outright, or too few objects would be on it to test the
    // stage events.
    const parent = containers[below(4) ? below(containers.length) : 0]!;
    try {
      switch (below(8)) {
        case 0:
          // The index may be one past the last child, which must do nothing: an error other than
          // the two below would end the test.
          parent.removeChildAt(below(parent.numChildren + 1));
          break;
        case 1:
          object.parent?.removeChild(object);
          break;
        case 2:
          parent.swapChildrenAt(below(5), below(5));
          break;
        case 3:
          // With at least four children, the indices 1 and 2 are sure to exist.
          if (parent.numChildren > 3) parent.removeChildren(1, 2);
          break;
        default:
          // Four of the eight draws land here, so half of the edits add or move. The index runs
          // from -1 to 4 and so also falls outside short lists.
          parent.addChildAt(object, below(6) - 1);
      }
    } catch (error) {
      // Nearly half of the random pairs would close a circle.
      if (![2024, 2150].includes((error as { errorID: int }).errorID)) throw error;
    }
  }

  function listen(object: Sprite): void {
    const state = heard.get(object)!;
    const on = (type: string, hear: () => void): void =>
      object.addEventListener(type, (event: Event) => {
        if (event.target !== object) return;
        hear();
        events++;
        // About a third of the events start another edit, nested at most five deep. The count is
        // updated before that, so the inner edit's events meet a current state.
        if (depth > 4 || below(3)) return;
        depth++;
        edit();
        depth--;
      });
    on(Event.ADDED, () => state.parents++);
    on(Event.REMOVED, () => state.parents--);
    on(Event.ADDED_TO_STAGE, () => {
      expect(state.isOnStage).toBe(false);
      state.isOnStage = true;
    });
    on(Event.REMOVED_FROM_STAGE, () => {
      expect(state.isOnStage).toBe(true);
      state.isOnStage = false;
    });
  }

  function check(): void {
    const places = new Map<unknown, DisplayObjectContainer>();
    for (const container of containers) {
      const { _children, _childrenLength } = container.__internal;
      // Goes through the whole array, beyond the length in use: slots there must be empty.
      for (let i = 0; i < _children.length; i++) {
        const child = _children[i];
        if (i >= _childrenLength) {
          if (child) throw new Error(`edit ${edits}: a removed child is still in the list`);
          continue;
        }
        if (places.has(child)) throw new Error(`edit ${edits}: a child in two lists`);
        places.set(child, container);
      }
    }
    for (const object of objects) {
      const { parent, stage: own } = object;
      // The lists hold the `__internal` objects, hence that key. Comparing the stage with the
      // direct parent's is enough, as each object gets the same check.
      const isRight =
        parent === (places.get(object.__internal) ?? null) &&
        own === (parent ? parent.stage : null) &&
        heard.get(object)!.parents === (parent ? 1 : 0) &&
        heard.get(object)!.isOnStage === (own !== null);
      if (!isRight) throw new Error(`edit ${edits}: parent, stage or events are wrong`);
    }
  }

  objects.forEach(listen);
  while (edits < 100_000) {
    edit();
    check();
  }
  // Guards against a run that passes because the listeners heard too little.
  expect(events).toBeGreaterThan(100_000);
});
