import type { Error } from '../kernel/errors';
import { build, logError } from '../kernel/log';

/** What the GPU layer needs of the device it runs on. */
export const device = {
  /** "IOS", "AND", "WIN" … */
  platform: '',
  browser: '',
  screenWidth: (): number => screen.width,
  screenHeight: (): number => screen.height,
  /** Whether shaders are checked as they are compiled, which takes time. */
  isDebugger: (): boolean => build.debug,
  /** Ends the game and tells the player why. */
  stop: (error: Error): void => logError(error.getStackTrace()),
};
