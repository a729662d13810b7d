/** Other programs, which a page can't start. */
import { IllegalOperationError } from '../../core/errors/IllegalOperationError';
import { inputMethods, outputMethods } from '../../core/utils/dataMethods';
import { IDataInput } from '../../core/utils/IDataInput';
import { IDataOutput } from '../../core/utils/IDataOutput';
import { VectorString, type Vector } from '../../core/vector/vectors';
import { EventDispatcher } from '../../events/EventDispatcher';
import { as3 } from '../../kernel/class';
import { ArgumentError, Error, TypeError } from '../../kernel/errors';
import { sends } from '../../kernel/metaTags';
import { defineSurface, surface } from '../../kernel/surface';
import { as, strict } from '../../kernel/types';
import { File } from '../filesystem/File';

/**
 * The reading methods are listed as missing, so merely getting one throws, as getting closeInput
 * does on a process. Members listed as empty can be read and give undefined.
 */
export const InboundPipe = defineSurface(
  'NativeProcess.as$130::InboundPipe',
  Object,
  {
    missing: inputMethods,
    empty: { bytesAvailable: 'readonly uint', objectEncoding: 'uint', endian: 'String' },
  },
  { implements: [IDataInput] },
);

export const OutboundPipe = defineSurface(
  'NativeProcess.as$131::OutboundPipe',
  Object,
  { missing: outputMethods, empty: { objectEncoding: 'uint', endian: 'String' } },
  { implements: [IDataOutput] },
);

/**
 * Null passes, because a working directory is optional. A file that is given must both exist and
 * be a folder, or error 3215 is thrown; start() and the setter of workingDirectory share this
 * rule.
 */
const checkDirectory = (file: File | null): void => {
  if (file && !(file.exists && file.isDirectory)) Error.throwError(ArgumentError, 3215);
};

/**
 * start() leans on two hooks, isValidExecutable and internalStart. A hook that nobody has supplied
 * throws when it is reached, so start() can check its input but gets no further.
 */
export class NativeProcess extends surface(EventDispatcher, {
  missing: {
    closeInput: ['void'],
    exit: ['void', 'Boolean?'],
  },
  hooks: { internalStart: ['void', 'String', '__AS3__.vec::Vector$String', 'String'] },
  empty: {
    running: 'readonly Boolean',
    standardInput: 'readonly flash.utils::IDataOutput',
    standardOutput: 'readonly flash.utils::IDataInput',
    standardError: 'readonly flash.utils::IDataInput',
  },
  static: { hooks: { isValidExecutable: ['Boolean', 'flash.filesystem::File'] } },
}) {
  static {
    // Puts one ending on all three stream names: 'Close' gives standardOutputClose,
    // standardErrorClose and standardInputClose.
    const stream = (name: string): string[] => ['standardOutput', 'standardError', 'standardInput'].map(s => s + name);
    as3(this, 'flash.desktop::NativeProcess', {
      meta: [
        sends('exit', 'NativeProcessExitEvent'),
        ...['standardOutputData', 'standardErrorData', 'standardInputProgress'].map(s => sends(s, 'ProgressEvent')),
        ...stream('Close').map(name => sends(name, 'Event')),
        ...stream('IoError').map(name => sends(name, 'IOErrorEvent')),
      ],
    });
  }

  constructor() {
    super();
  }

  static get isSupported(): boolean {
    return true;
  }

  start(info: NativeProcessStartupInfo): void {
    const {
      executable,
      workingDirectory,
      arguments: values,
    } = strict(info, NativeProcessStartupInfo) ?? Error.throwError(TypeError, 1009);
    if (this.running) Error.throwError(IllegalOperationError, 3213);
    // The null test comes first, so that info without an executable gets error 3214 and not the
    // complaint about a missing hook.
    if (!executable || !NativeProcess.isValidExecutable(executable)) Error.throwError(ArgumentError, 3214);
    // Checked again although the setter has done so, because the folder may have gone since.
    checkDirectory(workingDirectory);
    // No working directory is handed on as an empty string, while the arguments may be null if
    // they were set so.
    this.internalStart(executable.nativePath, values, workingDirectory?.nativePath ?? '');
  }

  /** @internal Quotes an argument for a command line. Safer is a list of arguments, where one can be handed on. */
  escapeArgumentIfNeeded(argument: string): string {
    const text = as(argument, String) ?? '';
    // Only before a quote do backslashes stand for something else than themselves.
    const escaped = text.replace(/(\\*)"/g, '$1$1\\"');
    // Unquoted text may end in backslashes as it is. Inside quotes they are doubled, or the last
    // would escape the closing quote: C:\my dir\ becomes "C:\my dir\\". Empty text needs the
    // quotes to count as an argument at all.
    return text && !/\s/.test(text) ? escaped : `"${escaped.replace(/\\+$/, '$&$&')}"`;
  }
}

export class NativeProcessStartupInfo {
  static {
    as3(this, 'flash.desktop::NativeProcessStartupInfo');
  }

  private _executable: File | null = null;
  private _workingDirectory: File | null = null;
  private _args: Vector<string | null> | null = new VectorString();

  get executable(): File | null {
    return this._executable;
  }
  set executable(value: File | null) {
    const file = strict(value, File);
    // Null is refused here, so an executable once set can be replaced but not cleared.
    if (!file || !NativeProcess.isValidExecutable(file)) Error.throwError(ArgumentError, 3214);
    this._executable = file;
  }

  get workingDirectory(): File | null {
    return this._workingDirectory;
  }
  set workingDirectory(value: File | null) {
    const file = strict(value, File);
    // Runs before the field changes, so a refused folder leaves the old one in place; null clears
    // it.
    checkDirectory(file);
    this._workingDirectory = file;
  }

  get arguments(): Vector<string | null> | null {
    return this._args;
  }
  set arguments(value: Vector<string | null> | null) {
    this._args = strict(value, VectorString as never);
  }
}
