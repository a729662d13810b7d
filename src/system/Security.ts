/*
 * Gives fixed answers about the sandbox and accepts requests for access without acting on them.
 * Scripts that call these methods simply run on.
 */
import { as3 } from '../kernel/class';

/** Everything here runs as an application, so nothing needs to be allowed. */
export class Security {
  static {
    as3(this, 'flash.system::Security', { final: true });
  }

  static readonly APPLICATION = 'application';
  static readonly LOCAL_TRUSTED = 'localTrusted';
  static readonly LOCAL_WITH_FILE = 'localWithFile';
  static readonly LOCAL_WITH_NETWORK = 'localWithNetwork';
  static readonly REMOTE = 'remote';

  static get pageDomain(): string | null {
    return null;
  }

  /**
   * Always the first of the five constants above; the others are there for scripts that compare
   * against them.
   */
  static get sandboxType(): string {
    return Security.APPLICATION;
  }

  static exactSettings(): boolean {
    return false;
  }

  static allowDomain(...domains: unknown[]): void {}

  static allowInsecureDomain(...domains: unknown[]): void {}

  static loadPolicyFile(url: string): void {}

  static showSettings(panel: string = 'default'): void {}
}
