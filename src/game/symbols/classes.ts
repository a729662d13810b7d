/** Makes a class for every symbol of the contract, so that timelines and `create` find it under the symbol's name. */
import { closure, definitionOf, gameClass, gameHash, hidden, type Class } from '../../kernel/class';
import type { MovieClip } from '../../swf/instance/MovieClip';
import '../../swf/instance/SimpleButton';
import '../../swf/instance/Sound';
import '../../swf/instance/Sprite';
import { symbols, timelineSymbols, type Child, type SymbolRow } from './contract';
import { readScripts } from './frameScripts';

// The classes that symbols extend must be there before. Files with a second ending are for the tests and their like.
import.meta.glob(['../{framework,battle,screens}/**/*.ts', '!../**/*.*.ts'], { eager: true });

const baseOf = ({ base }: SymbolRow): Class =>
  definitionOf<Class>(base.startsWith('Game.') ? `${gameHash}.${base}` : base)!;

/** The types of children as reflection names them. */
const typeOf = (child: Child): string =>
  child === 'text'
    ? 'flash.text::TextField'
    : child === 'button'
      ? 'flash.display::SimpleButton'
      : 'flash.display::MovieClip';

/** The classes of the game declare their children; where a symbol extends one of the runtime's, its own class does. */
const declaredBy = ({ base, children = {} }: SymbolRow): [string, string][] =>
  base.startsWith('Game.') ? [] : Object.entries(children).map(([name, child]) => [name, typeOf(child)]);

function defineSymbol(name: string, row: SymbolRow): void {
  const Base = baseOf(row) as new () => object;
  const scripts = readScripts(row.scripts);
  const methods = [...scripts.keys()].map(frame => `frame${frame}`);
  const cls = scripts.size
    ? class extends Base {
        constructor() {
          super();
          const clip = this as unknown as MovieClip & Record<string, unknown>;
          clip.addFrameScript(...[...scripts.keys()].flatMap(frame => [frame - 1, closure(clip, `frame${frame}`)]));
        }
      }
    : class extends Base {};
  for (const [frame, script] of scripts) hidden(cls.prototype, `frame${frame}`, script);
  const children = declaredBy(row);
  const record = {
    fields: Object.fromEntries(children),
    methods: Object.fromEntries(methods.map(method => [method, ['*']])),
    hidden: methods,
  };
  const fields = Object.fromEntries(children.map(([child]) => [child, null]));
  gameClass(cls, name, { dynamic: true, fields }, record);
}

for (const [name, row] of Object.entries(symbols)) defineSymbol(name, row);
for (const [name, row] of Object.entries(timelineSymbols)) defineSymbol(`Thornwatch_fla::${name}`, row);
