import { Rectangle } from '../../src/core/geom/Rectangle';
import { symbols, timelineSymbols, type SymbolName, type TimelineSymbolName } from '../../src/game/symbols/contract';
import type { Character } from '../../src/swf/author/Character';
import type { Font } from '../../src/swf/author/Font';
import { Movie } from '../../src/swf/author/Movie';
import type { Timeline } from '../../src/swf/author/Timeline';
import type { FieldOptions, TextOptions } from '../../src/swf/author/texts';
import sans from '../fonts/sans.ttf?bytes';
import wide from '../fonts/wide.ttf?bytes';
import { checkFit } from './fit';
import { checkLetters } from './letters';

type Name = SymbolName | TimelineSymbolName;
/** Draws a symbol. What it places of others it takes from `movie.symbol`. */
export type Program = (movie: GameMovie) => Character;
/** A program for each symbol of the game. */
export type Programs = Readonly<Record<Name, Program>>;

/** What players see of a screen, and a little more: a border covers all around it. */
export const stageWindow = new Rectangle(-4, -4, 708, 478);

const rows = { ...symbols, ...timelineSymbols };

/** The game's movie in the making. */
export class GameMovie extends Movie {
  /** For titles, numbers and buttons. The application embeds both faces under these names and numbers. */
  readonly wide: Font = this.font(wide(), { name: 'Gadget', id: 186 });
  /** For sentences. */
  readonly sans: Font = this.font(sans(), { name: 'Tahoma', id: 781 });
  private readonly drawn = new Map<Name, Character>();
  private readonly shared = new Map<unknown, unknown>();

  constructor(private readonly programs: Programs) {
    super({
      width: 700,
      height: 470,
      frameRate: 21,
      background: 0xebdbf5,
      documentClass: 'Thornwatch_fla.MainTimeline',
    });
  }

  override text(text: string, options: TextOptions): Character {
    checkLetters('A text', text);
    return super.text(text, options);
  }

  override textField(options: FieldOptions): Character {
    if (options.text) {
      checkLetters('A text', options.text);
      checkFit(options.text, options);
    }
    return super.textField(options);
  }

  /** A symbol by its name; drawn when somebody asks for the first time. */
  symbol(name: Name): Character {
    let character = this.drawn.get(name);
    if (!character) {
      const program = this.programs[name];
      if (!program) throw new Error(`No program in art/game/ draws the symbol ${name}, which the contract has.`);
      character = program(this);
      this.link(name in timelineSymbols ? `Thornwatch_fla.${name}` : name, character);
      this.drawn.set(name, character);
    }
    return character;
  }

  /** What several programs use, made once: `movie.share(itemIcons)`. */
  share<T>(make: (movie: this) => T): T {
    if (!this.shared.has(make)) this.shared.set(make, make(this));
    return this.shared.get(make) as T;
  }

  /**
   * A clip with the frames and labels that the contract has for the symbol. `fill` places what it shows; what it answers is called
   * for each frame, the first included, to change it.
   */
  clipOf(name: Name, fill: (clip: Timeline) => ((frame: int) => void) | void): Character {
    const { frames, labels = {} } = rows[name];
    return this.clip(clip => {
      const step = fill(clip);
      for (let frame = 1; frame <= frames; frame++) {
        for (const [label, at] of Object.entries(labels)) if (at === frame) clip.label(label);
        step?.(frame);
        clip.frame();
      }
    });
  }
}
