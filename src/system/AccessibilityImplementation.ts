import { defineRecord } from '../kernel/defineRecord';
import { surface } from '../kernel/surface';

/** What an object would tell screen readers. They see a page's canvas only. */
export const AccessibilityImplementation = defineRecord(
  'flash.accessibility::AccessibilityImplementation',
  surface(Object, {
    methods: {
      accDoDefaultAction: ['void', 'uint'],
      accLocation: ['Object', 'uint'],
      accSelect: ['void', 'uint', 'uint'],
      get_accDefaultAction: ['String', 'uint'],
      get_accFocus: ['uint'],
      get_accName: ['String', 'uint'],
      get_accRole: ['uint', 'uint'],
      get_accSelection: ['Array'],
      get_accState: ['uint', 'uint'],
      get_accValue: ['String', 'uint'],
      get_selectionActiveIndex: ['Object'],
      get_selectionAnchorIndex: ['Object'],
      getChildIDArray: ['Array'],
      isLabeledBy: ['Boolean', 'flash.geom::Rectangle'],
    },
  }),
  [
    ['errno', 'uint'],
    ['stub', 'Boolean'],
  ],
  { prefix: '', takes: false },
);
