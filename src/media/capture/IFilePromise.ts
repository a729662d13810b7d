import type { IDataInput } from '../../core/utils/IDataInput';
import { as3interface } from '../../kernel/class';
import type { ErrorEvent } from '../../events/loading/ErrorEvent';

/** A file that is handed over before its contents are there. */
export interface IFilePromise {
  /** Where the file belongs, below the folder that it is dropped on. */
  readonly relativePath: string;
  /** True when the contents come with events. */
  readonly isAsync: boolean;
  open(): IDataInput | null;
  close(): void;
  reportError(event: ErrorEvent): void;
}

export const IFilePromise = as3interface<IFilePromise>('flash.desktop::IFilePromise');
