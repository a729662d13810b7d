/** The movies and timelines that take part in the stage's frames. */
import { EventDispatcher } from '../../events/EventDispatcher';
import { movies } from '../../movies/movies';
import type { BitmapData } from '../../render2d/bitmap/BitmapData';
import { frame } from '../../render2d/frame';
import type { DisplayObject } from '../DisplayObject';
import { DisplayObjectInternal } from '../internal/DisplayObjectInternal';
import { Registry } from '../internal/Registry';

/** The timeline of a movie, with the pictures that it holds. */
export interface TimelineContainer {
  uid?: uint | null;
  getHash(): string | null;
  __hasBitmapData(bitmap: BitmapData): boolean;
  __addActiveBitmapData(bitmap: BitmapData): void;
  /** Frees the bitmaps that nobody has asked for in the last `keep` frames. */
  __gc(frameNumber: int, keep: int): void;
}

/** A movie that no loader holds any more. */
export interface UnloadedMovie extends TimelineContainer {
  unregister(): void;
}

/** A clip that plays. */
export interface TimelineObject extends DisplayObject {
  __data?: { rootTimelineContainer?: TimelineContainer | null } | null;
  /** 1 in the movie's frames; 0 between them, when new clips take their first frame. */
  __exitInternal(flag: int): void;
}

export const timelineObjects = new Registry<TimelineObject>();
/** Unloaded movies whose objects may still be around. */
export const unloadedMovies = new Registry<UnloadedMovie>();

/** Clips that come meanwhile wait for the next step; those that go are still called. */
export function enterTimelines(flag: int): void {
  const objects = EventDispatcher.__takeList<TimelineObject>();
  const count = timelineObjects.copyTo(objects);
  for (let i = 0; i < count; i++) {
    const object = objects[i]!;
    objects[i] = null;
    object.__enterInternal(flag);
  }
  EventDispatcher.__giveList(objects);
}

export function exitTimelines(flag: int): void {
  if (!flag) {
    forgetUnloadedMovies();
    updateContainers();
  }
  const objects = EventDispatcher.__takeList<TimelineObject>();
  const count = timelineObjects.copyTo(objects);
  for (let i = 0; i < count; i++) {
    const object = objects[i]!;
    objects[i] = null;
    if (flag || keepsItsMovie(object)) object.__exitInternal(flag);
  }
  EventDispatcher.__giveList(objects);
}

/** False for a clip whose movie is gone; it ends. The timeline of any other is noted. */
function keepsItsMovie(object: TimelineObject): boolean {
  const { __swfUID } = object.__internal;
  if (__swfUID > -1 && !movies.__instancesUids.includes(__swfUID)) {
    object.__stopAllMovieClips(true, __swfUID);
    return false;
  }
  const container = object.__data?.rootTimelineContainer;
  if (container) addContainer(container);
  return true;
}

function forgetUnloadedMovies(): void {
  // From the end, as the last one takes the place of one that goes.
  for (let i = unloadedMovies.size - 1; i >= 0; i--) {
    const movie = unloadedMovies.at(i);
    if (typeof movie.uid === 'number' && DisplayObjectInternal.sSWFUidUsage[movie.uid]! > 0) continue;
    movie.unregister();
    unloadedMovies.remove(movie);
  }
}

/** All registered movies, and what else the clips that play come from. */
const containers: TimelineContainer[] = [];

const addContainer = (container: TimelineContainer): void => {
  if (!containers.includes(container)) containers.push(container);
};

/** The registered movies as last read, with the number and the last of their uids at that time. */
const registered = { movies: [] as TimelineContainer[], count: -1, lastUid: -1 };

export function updateContainers(): void {
  const { __instancesUids: uids } = movies;
  const lastUid = uids.length ? uids[uids.length - 1]! : -1;
  // Uids only grow, so these two tell whether a movie has come or gone.
  if (uids.length !== registered.count || lastUid !== registered.lastUid) {
    registered.movies = [];
    movies.iterate(movie => registered.movies.push(movie));
    registered.count = uids.length;
    registered.lastUid = lastUid;
  }
  while (containers.length) containers.pop();
  for (let i = 0; i < registered.movies.length; i++) containers.push(registered.movies[i]!);
}

export const containerByHash = (hash: string): TimelineContainer | null =>
  containers.find(container => container.getHash() === hash) ?? null;

export const containerByBitmapData = (bitmap: BitmapData): TimelineContainer | null =>
  containers.find(container => container.__hasBitmapData(bitmap)) ?? null;

/** The unloaded movie with the hash, which can be used again instead of reading the file a second time. */
export function unloadedMovieByHash(hash: string): UnloadedMovie | null {
  for (let i = 0; i < unloadedMovies.size; i++)
    if (unloadedMovies.at(i).getHash() === hash) return unloadedMovies.at(i);
  return null;
}

/** Frees bitmaps of timelines that have not been on show for some seconds. */
export function collectBitmaps(): void {
  for (let i = 0; i < containers.length; i++) containers[i]!.__gc(frame.number, 3 * frame.rate);
}
