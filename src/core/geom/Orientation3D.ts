/*
 * Defines the three style names by which `Matrix3D` chooses how orientations are read and written.
 */
import { defineConstants } from '../../kernel/constants';
import { version } from '../../kernel/metaTags';

export const Orientation3D = defineConstants(
  'flash.geom::Orientation3D',
  { EULER_ANGLES: 'eulerAngles', AXIS_ANGLE: 'axisAngle', QUATERNION: 'quaternion' },
  { final: true, tags: [version('10')] },
);
