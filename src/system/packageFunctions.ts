/** The functions of the package `flash.utils`. Our own code calls the scheduler and the kernel directly. */
import * as reflection from '../core/utils/reflection';
import { register, type Fn } from '../kernel/class';
import { getTimer } from '../kernel/clock';
import { scheduler } from '../kernel/scheduler';
import { ApplicationDomain } from './ApplicationDomain';

export const setTimeout = (closure: Fn, delay: number, ...values: unknown[]): uint =>
  scheduler.setTimeout(closure, Number(delay), ...values);

export const setInterval = (closure: Fn, delay: number, ...values: unknown[]): uint =>
  scheduler.setInterval(closure, Number(delay), ...values);

export const clearTimeout = (id: uint): void => scheduler.clearTimeout(id >>> 0);

export const clearInterval = (id: uint): void => scheduler.clearInterval(id >>> 0);

/** The XML description of a value's class, or of the class that the value is. */
export const describeType = (value: unknown): any => reflection.describeType(value, reflection.FLASH10_FLAGS);

/** The class, function or constant of a qualified name: "flash.utils::Timer" or "flash.utils.Timer". */
export const getDefinitionByName = (name: string): any => ApplicationDomain.currentDomain.getDefinition(name);

export const getQualifiedClassName = (value: unknown): string => reflection.qualifiedClassName(value);

export const getQualifiedSuperclassName = (value: unknown): string | null => reflection.qualifiedSuperclassName(value);

export const getAliasName = (value: string): string | null => null;

/** Each character outside A–Z, a–z, 0–9 and - _ . ! ~ * ' ( ) as its UTF-8 bytes: "%C3%A9". */
export const escapeMultiByte = (value: string): string => encodeURIComponent(value);

export const unescapeMultiByte = (value: string): string => decodeURIComponent(value);

for (const [name, run] of Object.entries({
  setTimeout,
  setInterval,
  clearTimeout,
  clearInterval,
  getTimer,
  describeType,
  getDefinitionByName,
  getQualifiedClassName,
  getQualifiedSuperclassName,
  getAliasName,
  escapeMultiByte,
  unescapeMultiByte,
}))
  register(run, `flash.utils::${name}`);
