import { defineConstants } from '../../kernel/constants';

export const RenderingMode = defineConstants('flash.display::RenderingMode', {
  AUTO: 'auto',
  SPEED: 'speed',
  QUALITY: 'quality',
});
