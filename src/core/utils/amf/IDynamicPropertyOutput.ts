/*
 * Declares a type and, under the same name, a value for `implements` lists.
 */
import { as3interface } from '../../../kernel/class';

export interface IDynamicPropertyOutput {
  writeDynamicProperty(name: string, value: any): void;
}

export const IDynamicPropertyOutput = as3interface<IDynamicPropertyOutput>('flash.net::IDynamicPropertyOutput');
