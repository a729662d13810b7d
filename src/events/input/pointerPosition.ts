import type { Point } from '../../core/geom/Point';

interface Located {
  localX: number;
  localY: number;
  target: any;
}

/**
 * Where on the stage the event's local position lies, written into `out`. An event without a position gives NaN, one whose
 * target isn't displayed 0.
 */
export function pointerPosition({ localX, localY, target }: Located, out: Point): Point {
  if (localX !== localX || localY !== localY) return out.__setTo(NaN, NaN);
  if (typeof target?.__localToGlobal !== 'function') return out.__setTo(0, 0);
  return target.__localToGlobal(out.__setTo(localX, localY), out);
}
