import { XML } from '../core/xml/XML';
import { as3, type Fn } from '../kernel/class';
import { Error, TypeError } from '../kernel/errors';
import { valuesOf } from '../kernel/iteration';
import { tag } from '../kernel/metaTags';
import { as } from '../kernel/types';
import { toPage } from './pageValues';

let element: HTMLElement | undefined;

/** Lets the movie and the scripts of its page call each other. */
export class ExternalInterface {
  static {
    as3(this, 'flash.external::ExternalInterface', {
      meta: [tag('native', { methods: 'auto', cls: 'ExternalInterfaceClass', construct: 'none' })],
    });
  }

  private static __OBJECT_ID: string | null = null;

  static get available(): boolean {
    return true;
  }

  /** The id under which the page finds the callbacks. It counts until the first callback or call. */
  static get objectID(): string | null {
    return this.__OBJECT_ID;
  }
  static set objectID(value) {
    this.__OBJECT_ID = as(value, String);
  }

  /** Gives the page a function: `document.getElementById('playerglobal').name(…)`. */
  static addCallback(functionName: string, closure: Fn): void {
    const name = as(functionName, String)!;
    const value = (...values: unknown[]): unknown => toPage(closure(...values));
    // Not by assignment: "data" or "width" would be set as attributes, which are texts.
    Object.defineProperty(callbackElement(), name, { value, configurable: true, enumerable: true });
  }

  /**
   * Calls a function of the page by its name, or runs script text, in which the values are `__arg0`, `__arg1` and so on. Answers
   * null when that fails.
   */
  static call(functionName: any, ...values: unknown[]): any {
    callbackElement();
    const names = values.map((_, i) => `__arg${i}`);
    const script = scriptOf(functionName, names.join());
    const given = values.map(value => toPage(value));
    try {
      // oxlint-disable-next-line typescript/no-implied-eval -- running what the movie gives is this method's task
      return new Function(...names, script)(...given);
    } catch {
      return null;
    }
  }
}

/** The element of the page whose function properties are the movie's callbacks. */
function callbackElement(): HTMLElement {
  if (element) return element;
  const made = document.createElement('object');
  made.id = String(ExternalInterface.objectID);
  document.getElementsByTagName('head')[0]!.append(made);
  return (element = made);
}

const isFunction = (script: string): boolean => /^\s*function(?![\w$])/.test(script);
const isStatement = (script: string): boolean => /[={]|(^|[^\w$.])return(?![\w$])/.test(script);

/** The body of the function that does what a call asks for: a name, an expression, a function or statements. */
function scriptOf(source: unknown, names: string): string {
  const text = source instanceof XML ? textOf(source) : source;
  if (typeof text !== 'string') return Error.throwError(TypeError, 1034, source, 'String');
  // What an XML value brings as character data runs as it stands.
  const data = source instanceof XML ? /<!\[CDATA\[([^]*?)\]\]>/.exec(text)?.[1] : undefined;
  const script = data ?? text;
  if (isFunction(script)) return `return (${script.replace(/[\s;]+$/, '')}\n)(${names})`;
  if (data !== undefined || isStatement(script)) return script;
  return script.includes('(') ? `return ${script}` : `return ${script}(${names})`;
}

const textOf = (xml: XML): string => (valuesOf(xml.__text())[0] as XML | undefined)?.__getValue() ?? xml.toXMLString();
