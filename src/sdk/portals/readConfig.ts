import { LIMIT_MS } from '../core/withLimit';
import { fetchReply } from '../core/SdkLoader';

/** A file beside the page with what a portal has given to this game: keys and ids. */
export async function readConfig<T>(file: string): Promise<T> {
  const text = await fetchReply({ url: file, contentType: 'text' }, LIMIT_MS);
  if (!text) throw new Error(`${file} is missing beside the page`);
  return JSON.parse(text as string) as T;
}
