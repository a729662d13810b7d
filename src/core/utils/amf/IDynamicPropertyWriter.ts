/*
 * Declares an interface for writing an object's dynamic properties to an output, with a run-time
 * value beside it.
 */
import { as3interface } from '../../../kernel/class';
import type { IDynamicPropertyOutput } from './IDynamicPropertyOutput';

export interface IDynamicPropertyWriter {
  writeDynamicProperties(object: object, output: IDynamicPropertyOutput): void;
}

export const IDynamicPropertyWriter = as3interface<IDynamicPropertyWriter>('flash.net::IDynamicPropertyWriter');
