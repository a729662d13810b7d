/*
 * Extends `IDataOutput` without new members, both as type and as registered interface.
 */
import { as3interface } from '../../kernel/class';
import { IDataOutput } from './IDataOutput';

export interface IDataOutput2 extends IDataOutput {}

export const IDataOutput2 = as3interface<IDataOutput2>('flash.utils::IDataOutput2', IDataOutput);
