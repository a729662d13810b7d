import { Capabilities } from '../Capabilities';

/** Makes the runtime take the device for another. Answers what undoes it: `onTestFinished(pretendDevice({ mobile: true }))`. */
export function pretendDevice(facts: Partial<typeof Capabilities.CONSTS>): () => void {
  const own = Capabilities.CONSTS;
  const set = (CONSTS: object): object => Object.assign(Capabilities, { CONSTS });
  set({ ...own, ...facts });
  return () => void set(own);
}
