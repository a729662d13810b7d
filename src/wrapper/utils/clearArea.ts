import { Point } from '../../core/geom/Point';
import { Rectangle } from '../../core/geom/Rectangle';
import type { Stage } from '../../display/Stage';
import { element } from '../../kernel/element';

/**
 * The part of the stage that is free of the device's camera, round corners and bars. Its sides lie equally far in, wherever the camera is: a
 * phone that is turned over tells nobody.
 */
export function clearArea(stage: Stage): Rectangle {
  const { stageWidth: width, stageHeight: height } = stage;
  const style = { position: 'fixed' } as Record<string, string>;
  for (const side of ['left', 'top', 'right', 'bottom']) style[side] = `env(safe-area-inset-${side})`;
  const probe = element(style);
  document.body.append(probe);
  const free = probe.getBoundingClientRect();
  probe.remove();
  const { __layout: layout } = stage;
  const [a, b] = [
    [free.left, free.top],
    [free.right, free.bottom],
  ].map(([x, y]) => layout.pageToCanvas(x! + scrollX, y! + scrollY, new Point()));
  const { scale } = layout;
  const x = Math.max(0, Math.min(a!.x, b!.x) / scale, width - Math.max(a!.x, b!.x) / scale);
  const top = Math.max(0, Math.min(a!.y, b!.y) / scale);
  const bottom = Math.min(height, Math.max(a!.y, b!.y) / scale);
  return new Rectangle(x, top, width - 2 * x, bottom - top);
}
