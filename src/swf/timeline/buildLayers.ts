/*
 * Collects the depths in use, then walks all frames once per depth and cuts them into strips for a
 * Layer. A strip stays open in type, start and end while the walk goes on, and is appended when
 * the next keyframe begins or the frames run out.
 */
import type { SWFTimelineContainer } from '../SWFTimelineContainer';
import type { FrameObject } from './FrameObject';
import { Layer } from './Layer';
import { LayerStrip } from './LayerStrip';

/** Finds out, for each depth that a timeline uses, what happens there. */
export function buildLayers(timeline: SWFTimelineContainer): Layer[] {
  const { _frames: frames } = timeline;
  const isMorph = ({ characterId }: FrameObject): boolean =>
    timeline.getDefinitionTag(characterId)?.__shownAs === 'MorphShape';
  const depths = new Set<uint>();
  for (const frame of frames)
    if (!frame._source) for (const { depth } of frame._objects?.toArray() ?? []) depths.add(depth);
  return [...depths]
    .sort((a, b) => a - b)
    .map((depth, index) => {
      const layer = new Layer(depth, frames.length);
      let type = LayerStrip.TYPE_EMPTY;
      let start = 0;
      let end = 0;
      let matrixAt: int | undefined;
      frames.forEach((frame, frameIndex) => {
        const object = frame.getObjects()?.get(depth);
        if (!object) return;
        // The place in the list sorted by depth, not the depth itself.
        object.layer = index;
        // Frames that share their objects place nothing.
        if (object.k && !frame._source) {
          // Closes the strip before. At the first keyframe that is still the empty type, which the
          // layer drops.
          layer.appendStrip(type, start, end);
          type = isMorph(object) ? LayerStrip.TYPE_SHAPETWEEN : LayerStrip.TYPE_STATIC;
          start = frameIndex;
        } else if (type === LayerStrip.TYPE_STATIC && object.m !== matrixAt) type = LayerStrip.TYPE_MOTIONTWEEN;
        matrixAt = object.m;
        end = frameIndex;
      });
      // No keyframe follows to close the last strip.
      layer.appendStrip(type, start, end);
      return layer;
    });
}
