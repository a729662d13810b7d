import { current } from '../kernel/current';
import { getCanvas } from '../kernel/project';
import { Capabilities } from '../system/Capabilities';
import { WebGLContext2D } from './WebGLContext2D';

const contexts = new Map<int, WebGLContext2D>();

/** The drawing context of a stage, made at the first call. */
export function getCtx(stageId: int = 0): WebGLContext2D {
  const known = contexts.get(stageId);
  if (known) return known;
  const canvas = getCanvas(stageId);
  const context = new WebGLContext2D(canvas);
  // Kept before it is configured: the bitmaps that this makes ask for it.
  contexts.set(stageId, context);
  if (stageId === 0) current.context = context;
  const { screenResolutionX, screenResolutionY } = Capabilities;
  canvas.width = screenResolutionX;
  canvas.height = screenResolutionY;
  context.configureBackBuffer(screenResolutionX, screenResolutionY);
  return context;
}
