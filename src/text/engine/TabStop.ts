/*
 * Accepts tab stop settings without storing them: the constructor and setters have empty bodies,
 * and the getters answer with constants.
 */
import { as3 } from '../../kernel/class';
import { native, version } from '../../kernel/metaTags';

/** Content may set tab stops; lines are laid out without them. */
export class TabStop {
  static {
    as3(this, 'flash.text.engine::TabStop', {
      final: true,
      meta: [native('TabStopObject', 'TabStopClass'), version('10')],
    });
  }

  constructor(alignment: string = 'start', position: number = 0, decimalAlignmentToken: string = '') {}

  get alignment(): string | null {
    return null;
  }
  set alignment(value: string | null) {}

  /**
   * Reads 0 whatever was assigned, so a value set here can't be read back.
   */
  get position(): number {
    return 0;
  }
  set position(value: number) {}

  get decimalAlignmentToken(): string | null {
    return null;
  }
  set decimalAlignmentToken(value: string | null) {}
}
