import { defineConstants } from '../../kernel/constants';

/** How JPEG XR files store colours. */
export const BitmapEncodingColorSpace = defineConstants('flash.display::BitmapEncodingColorSpace', {
  COLORSPACE_4_2_0: '4:2:0',
  COLORSPACE_4_2_2: '4:2:2',
  COLORSPACE_4_4_4: '4:4:4',
  COLORSPACE_AUTO: 'auto',
});
