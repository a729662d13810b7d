/*
 * Resolves dotted names step by step. Reading a property of a package builds the full name from
 * the chain of parents and looks it up in the application domain; a name that is not found there
 * is taken for a nested package. The root has neither parent nor name, and the packages below it
 * share their naming through it.
 */
import { Proxy } from '../../../core/utils/Proxy';
import { as3, type Fn } from '../../../kernel/class';
import { ArgumentError, TypeError } from '../../../kernel/errors';
import { api, native } from '../../../kernel/metaTags';
import { as, strict } from '../../../kernel/types';
import { ApplicationDomain } from '../../../system/ApplicationDomain';

/** A package of content's classes as scripts of a page see it: `runtime.flash.display.Sprite`. */
export class Package extends Proxy {
  static {
    as3(this, 'flash.html.script::Package', {
      final: true,
      meta: [
        api('661'),
        native('HTMLScriptProxy::HTMLScriptPackageObject', 'HTMLScriptPackageClass', { construct: 'native' }),
      ],
    });
  }

  private readonly m_parent: Package | null;
  private readonly m_packageName: string | null;
  /**
   * Filled on first use. It can't become stale, since parent and name never change.
   */
  private m_fullyQualifiedName: string | null = null;
  private readonly m_appDomain: ApplicationDomain;

  constructor(parent: Package | null, name: string | null, domain: ApplicationDomain) {
    super();
    this.m_parent = strict(parent, Package);
    // Without a parent the name given is dropped, so a root always has null here. With a parent,
    // null is refused below.
    this.m_packageName = this.m_parent && as(name, String);
    this.m_appDomain = strict(domain, ApplicationDomain)!;
    if (this.m_parent && this.m_packageName === null)
      throw new ArgumentError('Only the root package may have null name.');
  }

  /** "flash.display", or null for the package that holds all others. */
  getFullyQualifiedPackageName(): string | null {
    if (!this.m_parent) return null;
    return (this.m_fullyQualifiedName ??= this.m_parent.getFullyQualifiedName(this.m_packageName!));
  }

  /**
   * For "Sprite" in flash.display this gives "flash.display.Sprite"; in the root it gives just
   * "Sprite".
   */
  getFullyQualifiedName(name: string): string {
    const own = this.getFullyQualifiedPackageName();
    return own === null ? name : `${own}.${name}`;
  }

  doLookup(name: string): any {
    try {
      // A definition that is missing, whether told by null or by an error, becomes null, so
      // callers have one case to check.
      return this.m_appDomain.getDefinition(this.getFullyQualifiedName(name)) ?? null;
    } catch {
      return null;
    }
  }

  override getProperty(name: any): any {
    const text = String(name);
    return this.doLookup(text) ?? Package.nativeConstruct(this, text, this.m_appDomain);
  }

  /**
   * A name that is no class may still be a nested package, so nothing can be ruled out here.
   */
  override hasProperty(name: any): boolean {
    return true;
  }

  /** Calls a function of the package. Scripts don't hear what it answers. */
  override callProperty(name: any, ...values: any[]): any {
    const text = String(name);
    try {
      // When the lookup gives null, reading apply from it throws, and the catch turns that into
      // the TypeError with the full name.
      (this.doLookup(text) as Fn).apply(null, values);
    } catch {
      throw new TypeError(`${this.getFullyQualifiedName(text)} is not a function.`);
    }
  }

  /** Loops find nothing. */
  override nextNameIndex(index: int): int {
    // An index of 0 ends a loop, so it ends before the first name.
    return 0;
  }

  /** A package for scripts is made by their engine. */
  private static nativeConstruct(parent: Package, name: string, domain: ApplicationDomain): never {
    throw new TypeError(
      `There is no engine that could show scripts the package ${parent.getFullyQualifiedName(name)}.`,
    );
  }
}
