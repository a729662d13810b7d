/*
 * Defines a glow as a drop shadow whose distance and angle are 0, so the inherited `measure`
 * yields no offset and the blur spreads alike to opposite sides.
 */
import { as3 } from '../kernel/class';
import { defineFilter } from './defineFilter';
import { DropShadowFilter, WDropShadowFilter } from './DropShadowFilter';

/** A shadow that falls to no side. */
export class WGlowFilter extends WDropShadowFilter {
  static {
    as3(this, 'flash.__native.filters::WGlowFilter');
  }
}

export const GlowFilter = defineFilter(
  'flash.filters::GlowFilter',
  DropShadowFilter,
  [
    ['color', 'uint', 0xff0000],
    ['alpha', 'Number', 1],
    ['blurX', 'Number', 6],
    ['blurY', 'Number', 6],
    ['strength', 'Number', 2],
    ['quality', 'int', 1],
    ['inner', 'Boolean', false],
    ['knockout', 'Boolean', false],
    ['hideObject', 'Boolean', false],
  ],
  {
    implementation: WGlowFilter,
    // These are no parameters of a glow, but the shadow's `measure` reads them from the settings.
    inherited: () => ({ distance: 0, angle: 0 }),
    record: {
      accessors: { angle: 'Number', distance: 'Number' },
      methods: { clone: ['flash.filters::GlowFilter'] },
    },
  },
);
export type GlowFilter = InstanceType<typeof GlowFilter>;
