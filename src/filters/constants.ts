import { defineConstants } from '../kernel/constants';

export const BitmapFilterQuality = defineConstants('flash.filters::BitmapFilterQuality', {
  LOW: 1,
  MEDIUM: 2,
  HIGH: 3,
});

/** Where bevels and gradient glows show. */
export const BitmapFilterType = defineConstants('flash.filters::BitmapFilterType', {
  INNER: 'inner',
  OUTER: 'outer',
  FULL: 'full',
});

/** What a point shows that the map moves beyond the picture. */
export const DisplacementMapFilterMode = defineConstants('flash.filters::DisplacementMapFilterMode', {
  CLAMP: 'clamp',
  COLOR: 'color',
  IGNORE: 'ignore',
  WRAP: 'wrap',
});
