/** Decodes a movie's pictures, sounds and imports over several frames of the screen. */
import { e2e } from '../kernel/errors';
import { debugLog } from '../kernel/log';
import { requestFrame } from '../kernel/scheduler';
import type { OnEnd } from './listenOnce';
import type { ITag } from './tags/ITag';

export interface DecodableTag extends ITag {
  /** Set on tags that decode themselves when they are first used. */
  decodeSynchronous?: int;
  decode(onComplete?: OnEnd, onError?: OnEnd): int;
}

export interface Decoding {
  /** The last ones are decoded first. */
  tags: DecodableTag[];
  /** How many are decoded at a time. */
  limit: uint;
  /** One more tag is done with. */
  onProgress: () => void;
  onComplete: () => void;
  /** A tag cannot be decoded. The movie goes on without it. */
  onError: (tag: DecodableTag) => void;
}

export function decodeTags({ tags, limit, onProgress, onComplete, onError }: Decoding): void {
  const inFlight = new Set<DecodableTag>();

  /** Counts a tag once, whatever its decoder calls afterwards. */
  const land = (tag: DecodableTag, isDecoded: boolean): void => {
    if (!inFlight.delete(tag)) return;
    if (!isDecoded) onError(tag);
    onProgress();
  };

  const start = (tag: DecodableTag): void => {
    inFlight.add(tag);
    if (tag.decodeSynchronous) return land(tag, true);
    try {
      tag.decode(
        () => land(tag, true),
        () => land(tag, false),
      );
    } catch (error) {
      debugLog(e2e(error).message);
      land(tag, false);
    }
  };

  const step = (): void => {
    if (tags.length === 0 && inFlight.size === 0) return onComplete();
    while (tags.length > 0 && inFlight.size < limit) start(tags.pop()!);
    requestFrame(step);
  };
  requestFrame(step);
}
