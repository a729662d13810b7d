/*
 * Pairs a header's name with its value; the constructor turns both into strings, later assignments
 * don't.
 */
import { as3 } from '../kernel/class';
import { as } from '../kernel/types';

export class URLRequestHeader {
  static {
    as3(this, 'flash.net::URLRequestHeader', { final: true });
  }

  name: string;
  value: string;

  constructor(name: string = '', value: string = '') {
    this.name = as(name, String)!;
    this.value = as(value, String)!;
  }
}
