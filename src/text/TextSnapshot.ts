import { native } from '../kernel/metaTags';
import { defineSurface } from '../kernel/surface';

/** The static texts of a container as one. It finds nothing in them. */
export const TextSnapshot = defineSurface(
  'flash.text::TextSnapshot',
  Object,
  {
    methods: {
      findText: ['int', 'int', 'String', 'Boolean'],
      getSelected: ['Boolean', 'int', 'int'],
      getSelectedText: ['String', 'Boolean?'],
      getText: ['String', 'int', 'int', 'Boolean?'],
      getTextRunInfo: ['Array', 'int', 'int'],
      hitTestTextNearPos: ['Number', 'Number', 'Number', 'Number?'],
      setSelectColor: ['void', 'uint?'],
      setSelected: ['void', 'int', 'int', 'Boolean'],
    },
    accessors: { charCount: 'readonly int' },
  },
  { meta: [native('TextSnapshotObject', 'TextSnapshotClass', { construct: 'native' })] },
);
TextSnapshot.prototype.getSelected = () => true;
