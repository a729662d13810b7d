/*
 * Extends `IDataInput` without new members, both as type and as registered interface.
 */
import { as3interface } from '../../kernel/class';
import { IDataInput } from './IDataInput';

export interface IDataInput2 extends IDataInput {}

export const IDataInput2 = as3interface<IDataInput2>('flash.utils::IDataInput2', IDataInput);
