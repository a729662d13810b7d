import { as3 } from '../kernel/class';
import { as } from '../kernel/types';

/** Kinds of files that a picker offers: `new FileFilter('Pictures', '*.jpg;*.png')`. */
export class FileFilter {
  static {
    as3(this, 'flash.net::FileFilter', { final: true });
  }

  description: string | null;
  extension: string | null;
  macType: string | null;

  constructor(description: string, extension: string, macType: string | null = null) {
    this.description = as(description, String);
    this.extension = as(extension, String);
    this.macType = as(macType, String);
  }
}
