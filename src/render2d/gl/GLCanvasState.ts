import { ColorTransform } from '../../core/geom/ColorTransform';
import { Matrix } from '../../core/geom/Matrix';
import { Rectangle } from '../../core/geom/Rectangle';
import type { WProgram3D } from '../../gpu/WProgram3D';
import { as3 } from '../../kernel/class';
import type { BitmapData } from '../bitmap/BitmapData';
import { BlendMode } from '../blendModes';

/** One saved state of the drawing context. The context copies into it and keeps it for the next save. */
export class GLCanvasState {
  static {
    as3(this, 'flash.__native.renderer.webgl::GLCanvasState');
  }

  readonly matrix = new Matrix();
  readonly color = new ColorTransform();
  isColored: boolean = false;
  readonly rect = new Rectangle();
  blendMode: int = BlendMode.NORMAL_1;
  renderToBitmapData: BitmapData | null = null;
  program: WProgram3D | null = null;
  samp1BD: BitmapData | null = null;
  samp2BD: BitmapData | null = null;
}
