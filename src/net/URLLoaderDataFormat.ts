/*
 * Holds the names that `dataFormat` of a loader is compared with; the class can't be instantiated.
 */
import { as3 } from '../kernel/class';
import { Error } from '../kernel/errors';

export class URLLoaderDataFormat {
  static {
    as3(this, 'flash.net::URLLoaderDataFormat', { final: true });
  }

  static readonly TEXT = 'text';
  static readonly BINARY = 'binary';
  static readonly VARIABLES = 'variables';

  constructor() {
    throw new Error('Abstract class error');
  }
}
