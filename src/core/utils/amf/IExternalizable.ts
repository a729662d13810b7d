import { as3interface } from '../../../kernel/class';
import type { IDataInput } from '../IDataInput';
import type { IDataOutput } from '../IDataOutput';

/** A class that writes and reads its own state. */
export interface IExternalizable {
  readExternal(input: IDataInput): void;
  writeExternal(output: IDataOutput): void;
}

export const IExternalizable = as3interface<IExternalizable>('flash.utils::IExternalizable');
