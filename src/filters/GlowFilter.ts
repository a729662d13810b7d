import { flag, integer, number, unsigned } from '../events/defineEvent';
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
    ['color', unsigned, 0xff0000],
    ['alpha', number, 1],
    ['blurX', number, 6],
    ['blurY', number, 6],
    ['strength', number, 2],
    ['quality', integer, 1],
    ['inner', flag, false],
    ['knockout', flag, false],
    ['hideObject', flag, false],
  ],
  {
    implementation: WGlowFilter,
    inherited: () => ({ distance: 0, angle: 0 }),
    record: {
      accessors: { angle: 'Number', distance: 'Number' },
      methods: { clone: ['flash.filters::GlowFilter'] },
    },
  },
);
export type GlowFilter = InstanceType<typeof GlowFilter>;
