import { ForksPoolWorker, type PoolOptions, type WorkerRequest } from 'vitest/node';

/** The test tool keeps a part of each file that has run: 20 MB, and more where a test plays the game. */
const MOST_FILES = 20;

/** A process that runs several test files, one after the other: starting it, and loading all modules, takes longer than most tests. */
class SharedProcess extends ForksPoolWorker {
  override readonly name = 'shared';
  private files = 0;

  override send(message: WorkerRequest): void {
    if (message.type === 'run') this.files++;
    super.send(message);
  }

  canReuse(): boolean {
    return this.files < MOST_FILES;
  }
}

export const sharedProcesses = {
  name: 'shared',
  createPoolWorker: (options: PoolOptions): SharedProcess => new SharedProcess(options),
};
