import type { DisplayObject } from '../../display/DisplayObject';
import type { DisplayObjectContainer } from '../../display/DisplayObjectContainer';
import { DIRTY_CONTENT } from '../../display/internal/bits';
import { DisplayObjectInternal } from '../../display/internal/DisplayObjectInternal';
import type { Sprite } from '../../display/Sprite';
import type { Stage } from '../../display/Stage';
import { timelineObjects } from '../../display/stage/timelines';
import { declares, hidden, type Fn } from '../../kernel/class';
import { current } from '../../kernel/current';
import { ArgumentError, reportUncaught } from '../../kernel/errors';
import { frame as stageFrame } from '../../render2d/frame';
import { SWFTimelineContainer } from '../SWFTimelineContainer';
import type { TagDefineScalingGrid } from '../tags/videoTags';
import type { FrameObject } from '../timeline/FrameObject';
import { becomeSymbol } from './birth';
import { guardProperties, isReserved, releaseProperties } from './ownProperties';
import { placeObject } from './placeObject';
import { renderFrame } from './renderFrame';

/** A child that the timeline has made. */
export interface TimelineEntry {
  /** Null until it begins to be constructed. */
  object: DisplayObject | null;
  /** What a frame says about it: the one on show, or one before it from which the clip has come step by step. */
  frameObject: FrameObject;
  /** The frame, counted from 0, of which the child has all that it says, or UNKNOWN; and the name that it had then. */
  frame: int;
  name: string | null;
}

export const UNKNOWN = -1;

const ANY_NUMBER = 0x7fffffff;

/**
 * Gives a clip what it has before it is bound. The names of all fields are the timeline's; any others belong to the game. They are
 * written out, as rain makes clips by the thousand: `Object.assign` would take several times as long.
 */
function setFields(clip: Record<string, unknown>): Record<string, unknown> {
  clip.__inherited = 0;
  clip.__constructed = 0;
  clip.__data = null;
  clip.__lastUpdate = 0;
  clip.__lastEvaluate = 0;
  clip.__evaluating = 0;
  clip.__playing = false;
  clip.__handling = false;
  clip.__notExecutable = 0;
  clip.__frameScripts = null;
  clip.__maxTotalFrames = ANY_NUMBER;
  clip.__scale9GridTag = null;
  clip.__playingNotStagedFrames = 1;
  clip.__playingAutoStopFramestamp = 0;
  clip.__playingAutoStopObjects = null;
  clip._objectPool = null;
  clip._objectPoolSize = null;
  clip._activeObjects = null;
  clip._activeObjectsSize = 0;
  clip._newActiveObjects = null;
  clip._runtimeObjects = null;
  clip._runtimeObjectsSorted = null;
  clip._runtimeObjectsSortedSize = 0;
  clip._currentScene = null;
  clip._currentLabel = null;
  clip._currentFrameLabel = null;
  return clip;
}

const fields = setFields({});

type Constructor = new (...values: any[]) => Sprite;

/**
 * What `MovieClip` and `Sprite` of movies share: they show frames of a timeline.
 *
 * Each frame lists what stands at which depth. To show one, the clip compares the list with the children that it has made before,
 * and only changes what differs (`renderFrame`, `placeObject`). Children that the game's code has added keep their places.
 *
 * A clip is in the stage's list of timelines while it plays, or while the scripts of its frame have yet to run. One that plays
 * without being on the stage freezes after a while, and catches up when somebody looks at it.
 */
export function playsTimeline<B extends Constructor>(Base: B) {
  const reserved = new Map<string, boolean>();

  class Timeline extends Base {
    static {
      declares(this);
    }

    declare __inherited: int;
    declare __constructed: int;
    declare __data: SWFTimelineContainer | null;
    /** The frames, counted from 1, that were shown last and whose scripts ran last; 0 for none. */
    declare __lastUpdate: int;
    declare __lastEvaluate: int;
    declare __evaluating: int;
    declare __playing: boolean;
    /** The clip is in the stage's list of timelines. */
    declare __handling: boolean;
    /** The frame on show was reached by a number beyond it: its scripts don't run this time. */
    declare __notExecutable: int;
    declare __frameScripts: Fn[][] | null;
    declare __maxTotalFrames: int;
    declare __scale9GridTag: TagDefineScalingGrid | null;
    /** How many frames the clip may still play off the stage before it freezes. */
    declare __playingNotStagedFrames: int;
    /** When it froze. */
    declare __playingAutoStopFramestamp: int;
    /** While it is frozen: the game's own properties of the clip, which are guarded. */
    declare __playingAutoStopObjects: Map<string, unknown> | null;
    /** What has left the timeline and can come back, by character. */
    declare _objectPool: Map<uint, TimelineEntry[]>;
    declare _objectPoolSize: Map<uint, int>;
    declare _activeObjects: (TimelineEntry | null)[];
    declare _activeObjectsSize: int;
    /** A spare list; null while it is in use. */
    declare _newActiveObjects: (TimelineEntry | null)[] | null;
    /** The children that code has added, with their places. */
    declare _runtimeObjects: Map<DisplayObject, int> | null;
    declare _runtimeObjectsSorted: int[] | null;
    declare _runtimeObjectsSortedSize: int;
    declare _currentScene: object | null;
    declare _currentLabel: string | null;
    declare _currentFrameLabel: string | null;

    constructor(...values: any[]) {
      super();
      becomeSymbol(this, new.target, values);
    }

    /** @internal */
    static __internalKeys(names: string[]): string[] {
      (Base as unknown as { __internalKeys(names: string[]): string[] })
        .__internalKeys(names)
        .push(...Object.keys(fields));
      return names;
    }

    /** @internal */
    presetTag(definition: unknown): void {
      if (definition instanceof SWFTimelineContainer) this.__data ??= definition;
    }

    /** @internal Builds the first frame. A clip that comes back to its timeline is bound already, and begins anew. */
    constructFromTag(...values: unknown[]): void {
      const internal = this.__internal;
      if (!this.__constructed) {
        const given = values.find((value): value is SWFTimelineContainer => value instanceof SWFTimelineContainer);
        this.__inherit();
        if (given) this.__data = given;
        if (!this.__data) return;
        this.__bind(this.__data);
      }
      if (this.__lastUpdate === internal._currentFrame || this.__playingAutoStopObjects) return;
      // Until code comes by, the content is what the movie says.
      const scope = DisplayObjectInternal.__setPublicScope(0);
      try {
        this.__update();
      } finally {
        DisplayObjectInternal.__setPublicScope(scope);
      }
      this.__playing = internal._totalFrames > 1;
      if (!this.__handling) this.__handle(true);
    }

    private __inherit(): void {
      if (this.__inherited) return;
      const { __data, __maxTotalFrames } = this;
      setFields(this as unknown as Record<string, unknown>);
      this.__data = __data;
      this.__maxTotalFrames = __maxTotalFrames;
      this.__inherited = 1;
      this._objectPool = new Map();
      this._objectPoolSize = new Map();
      this._activeObjects = [];
      this._newActiveObjects = [];
      this.__internal._currentFrame = 1;
    }

    private __bind(container: SWFTimelineContainer): void {
      const internal = this.__internal;
      const characterId = (container as { characterId?: uint }).characterId ?? 0;
      internal.__swfUID = (container.root ?? container).uid ?? -1;
      internal.__swfTagUID = characterId;
      internal.__updateReferenceCount();
      this.__constructed = 1;
      internal._totalFrames = Math.min(container._frames.length, this.__maxTotalFrames);
      const timeline = internal._createdByTimeline ? internal.__parentInternal : null;
      this.__concatTotalFrames(timeline?._concatenatedTotalFrames ?? 0);
      this.__playingNotStagedFrames = internal._concatenatedTotalFrames;
      this.__scale9GridTag = container.getScalingGrid(characterId);
      if (this.__scale9GridTag) this.__setupScale9GridTag();
      internal.__static = internal.__staticContent = 1;
    }

    /** @internal */
    __setupScale9GridTag(): void {
      this.__internal._scale9Grid = this.__scale9GridTag?.splitter?.clone() ?? null;
      this.__setDirty(DIRTY_CONTENT);
    }

    // --- Frames ------------------------------------------------------------------------------------------------------

    /** @internal A frame by its number or its label. */
    __setFrame(frame: unknown): void {
      const internal = this.__internal;
      const last = internal._totalFrames || 1;
      const number = Number(frame);
      const isNumber = frame !== null && frame !== undefined && number === (number | 0);
      let target = isNumber ? Math.max(1, number) : 0;
      let isBeyond = false;
      if (!isNumber || target > last) {
        const labelled = this.__data?.frameIndexes[String(frame)];
        if (labelled !== undefined) target = Math.max(1, labelled);
        else if (isNumber) isBeyond = true;
        else throw new ArgumentError(`Frame label ${String(frame)} not found.`, 2109);
      }
      internal._currentFrame = isBeyond ? last : target;
      this.__notExecutable = isBeyond ? last : 0;
    }

    /** @internal Shows the frame at hand. */
    __update(): void {
      const { _currentFrame } = this.__internal;
      const frame = this.__data?._frames[_currentFrame - 1];
      if (frame) {
        const { currentFrameLabel, currentLabel } = frame;
        this._currentFrameLabel = currentFrameLabel?.[0] ?? null;
        this._currentLabel = currentLabel?.[currentLabel.length - 1] ?? null;
      }
      const isBackwards = this.__lastUpdate > _currentFrame;
      this.__lastUpdate = _currentFrame;
      this.__renderFrame(_currentFrame - 1, isBackwards);
    }

    /** @internal */
    __renderFrame(index: int, isBackwards: boolean): void {
      renderFrame(this, index, isBackwards);
    }

    /** @internal */
    __placeObject(child: DisplayObject, frameObject: FrameObject, reset: boolean): void {
      placeObject(this, child, frameObject, reset);
    }

    /** @internal Whether a member of the runtime has the name, which therefore cannot hold a child. */
    __isReserved(name: string): boolean {
      let isTaken = reserved.get(name);
      if (isTaken === undefined) reserved.set(name, (isTaken = isReserved(this, Timeline.prototype, name)));
      return isTaken;
    }

    /** @internal */
    __handle(on: boolean): void {
      this.__handling = on;
      if (on) timelineObjects.add(this);
      else timelineObjects.remove(this);
    }

    /** @internal Runs the scripts of the frame on show. */
    __evaluate(): void {
      const { _currentFrame } = this.__internal;
      this.__lastEvaluate = _currentFrame;
      if (this.__notExecutable !== _currentFrame) this.__evaluateFrameScripts();
    }

    /** @internal */
    __evaluateFrameScripts(): void {
      const scripts = this.__frameScripts?.[this.__internal._currentFrame - 1];
      if (!scripts) return;
      this.__evaluating = 1;
      for (let i = 0, { length } = scripts; i < length; i++)
        try {
          scripts[i]?.call(this);
        } catch (error) {
          if (current.stage) current.stage.__handleError(error);
          else reportUncaught(error);
        }
      this.__evaluating = 0;
    }

    /** @internal The end of a frame: its scripts run, and clips that have nothing more to do leave the stage's list. */
    __exitInternal(flag: int): void {
      const internal = this.__internal;
      // What has just left the timeline has no more to say.
      if (internal.__unloaded && !internal.__parent) this.__lastEvaluate = internal._currentFrame;
      // Scripts may go on to other frames, whose scripts are then due too. Those that go in circles wait for the next time.
      for (let left = internal._totalFrames; left >= 0 && this.__lastEvaluate !== internal._currentFrame; left--)
        this.__evaluate();
      const isPlaying = this.__playing && internal._totalFrames > 1;
      if (!isPlaying) {
        if (this.__handling && this.__lastEvaluate === internal._currentFrame) this.__handle(false);
      } else if (internal.__isObjectAtStage()) this.__playingNotStagedFrames = internal._concatenatedTotalFrames || 1;
      else if (this.__handling && --this.__playingNotStagedFrames <= 0) this.__freeze();
    }

    private __freeze(): void {
      this.__handle(false);
      this.__playingAutoStopFramestamp = stageFrame.number;
      this.__playingAutoStopObjects = guardProperties(this);
    }

    /** @internal Brings a clip that froze to the frame where it would be by now. */
    override __restoreTimeline(): void {
      const guarded = this.__playingAutoStopObjects;
      if (!guarded) return;
      this.__playingAutoStopObjects = null;
      releaseProperties(this, guarded);
      const internal = this.__internal;
      const elapsed = stageFrame.number - this.__playingAutoStopFramestamp;
      this.__playingAutoStopFramestamp = 0;
      if (elapsed > 0) {
        internal._currentFrame = ((internal._currentFrame - 1 + elapsed) % internal._totalFrames) + 1;
        if (this.__lastUpdate !== internal._currentFrame) this.__update();
        if (this.__lastEvaluate !== internal._currentFrame) this.__evaluate();
      }
      if (this.__playing && !this.__handling) this.__handle(true);
    }

    // --- Children ----------------------------------------------------------------------------------------------------

    override get numChildren(): int {
      this.__restoreTimeline();
      return super.numChildren;
    }

    override __addChildAt<T extends DisplayObject>(child: T, index: int, suppress: boolean, attachMask: boolean): T {
      this.__restoreTimeline();
      super.__addChildAt(child, index, suppress, attachMask);
      const internal = this.__internal;
      if (child.__internal._createdByTimeline) child.__concatTotalFrames(internal._concatenatedTotalFrames || 1);
      else if (child.__internal.__parentInternal === internal) {
        (this._runtimeObjects ??= new Map()).set(child, index);
        this.__updateRuntimeObjects();
      }
      return child;
    }

    override __removeChildAt(index: int, suppress: boolean, skipStage: boolean): DisplayObject | null {
      this.__restoreTimeline();
      const child = this.__internal._children[index]?.__external;
      if (child && this._runtimeObjects?.delete(child)) this.__updateRuntimeObjects();
      return super.__removeChildAt(index, suppress, skipStage);
    }

    override __swapChildrenAt(index1: int, index2: int): void {
      this.__restoreTimeline();
      super.__swapChildrenAt(index1, index2);
      if (this._runtimeObjects?.size) this.__updateRuntimeObjects();
    }

    override __contains(child: DisplayObject): boolean {
      this.__restoreTimeline();
      return super.__contains(child);
    }

    override __broadcastSetParent(parent: DisplayObjectContainer | null, suppress: boolean): void {
      this.__restoreTimeline();
      super.__broadcastSetParent(parent, suppress);
    }

    override __broadcastSetStage(stage: Stage | null, stageInternal: boolean, suppress: boolean): void {
      this.__restoreTimeline();
      super.__broadcastSetStage(stage, stageInternal, suppress);
    }

    /** @internal Finds the places of the children that code has added: frames are built around them. */
    __updateRuntimeObjects(): void {
      const children = this.__internal._children;
      const sorted = (this._runtimeObjectsSorted ??= []);
      let count = 0;
      for (const child of this._runtimeObjects!.keys()) {
        const childIndex = children.indexOf(child.__internal);
        this._runtimeObjects!.set(child, childIndex);
        let at = count++;
        for (; at > 0 && sorted[at - 1]! > childIndex; at--) sorted[at] = sorted[at - 1]!;
        sorted[at] = childIndex;
      }
      this._runtimeObjectsSortedSize = count;
    }

    override __stopAllMovieClips(forUnload: boolean, swfUID: int): void {
      if (swfUID !== -1 && swfUID === this.__internal.__swfUID) {
        if (this.__handling) this.__handle(false);
        const guarded = this.__playingAutoStopObjects;
        this.__playingAutoStopObjects = null;
        if (guarded) releaseProperties(this, guarded);
        // What waits in the pools is nobody's child, but holds the movie all the same.
        if (this.__inherited)
          for (const entries of this._objectPool.values())
            for (const entry of entries) entry.object?.__stopAllMovieClips(true, swfUID);
        this.__data = this.__frameScripts = null;
        this.__playingAutoStopFramestamp = 0;
        this._objectPool = new Map();
        this._objectPoolSize = new Map();
        this._activeObjects = [];
        this._activeObjectsSize = 0;
        this._newActiveObjects = [];
        this._currentScene = null;
      }
      super.__stopAllMovieClips(forUnload, swfUID);
    }
  }
  for (const [name, value] of Object.entries(fields)) hidden(Timeline.prototype, name, value);
  return Timeline;
}

export type TimelineClip = InstanceType<ReturnType<typeof playsTimeline>>;
