import { api, native } from '../../kernel/metaTags';
import { defineSurface } from '../../kernel/surface';

/** What a new window should be like. Nothing is kept: there are no windows to be like it. */
export const NativeWindowInitOptions = defineSurface(
  'flash.display::NativeWindowInitOptions',
  Object,
  {
    empty: {
      systemChrome: 'String',
      transparent: 'Boolean',
      type: 'String',
      minimizable: 'Boolean',
      maximizable: 'Boolean',
      resizable: 'Boolean',
      owner: 'flash.display::NativeWindow',
      renderMode: 'String',
    },
  },
  {
    meta: [api('661'), native('WindowInitOptionsObject', 'WindowInitOptionsClass')],
    memberMeta: { owner: [api('671'), api('671')], renderMode: [api('675'), api('675')] },
  },
);
export type NativeWindowInitOptions = InstanceType<typeof NativeWindowInitOptions>;
