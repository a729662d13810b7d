import { client } from '../client';

/** Makes the runtime take the device for another. Answers what undoes it: `onTestFinished(pretendDevice({ mobile: true }))`. */
export function pretendDevice(facts: Partial<typeof client>): () => void {
  const own = { ...client };
  Object.assign(client, facts);
  return () => void Object.assign(client, own);
}
