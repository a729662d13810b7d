import { readFileSync } from 'node:fs';
import { ForksPoolWorker, type PoolOptions, type PoolTask, type WorkerRequest } from 'vitest/node';

/** The test tool keeps a part of each file that has run: 20 MB, and more where a test plays the game. */
const MOST_FILES = 20;

/**
 * Node never again tells of collected objects once something that waited to hear of one has been collected itself, as the modules of
 * earlier files are. So these files come first in their process.
 */
const testsGarbage = ({ filepath }: { filepath: string }): boolean =>
  readFileSync(filepath, 'utf8').includes('testing/garbage');

/** A process that runs several test files, one after the other: starting it, and loading all modules, takes longer than most tests. */
class SharedProcess extends ForksPoolWorker {
  override readonly name = 'shared';
  private files = 0;

  override send(message: WorkerRequest): void {
    if (message.type === 'run') this.files++;
    super.send(message);
  }

  canReuse({ context }: PoolTask): boolean {
    return this.files < MOST_FILES && !context.files.some(testsGarbage);
  }
}

export const sharedProcesses = {
  name: 'shared',
  createPoolWorker: (options: PoolOptions): SharedProcess => new SharedProcess(options),
};
