import { as3 } from '../../kernel/class';

/** Switches that scripts set; the menu has no such items. */
export class ContextMenuBuiltInItems {
  static {
    as3(this, 'flash.ui::ContextMenuBuiltInItems');
  }

  forwardAndBack = false;
  loop = false;
  play = false;
  print = false;
  quality = false;
  rewind = false;
  save = false;
  zoom = false;
}
