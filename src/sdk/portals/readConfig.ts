import { LIMIT_MS } from '../core/withLimit';
import { fetchReply } from '../core/SdkLoader';

/**
 * What a portal has given to this game, keys and ids, from a JSON file beside the page. Its name comes without the ending: Facebook refuses
 * games in whose scripts it finds "FB." before a word.
 */
export async function readConfig<T>(name: string): Promise<T> {
  const file = `${name}.json`;
  const text = await fetchReply({ url: file, contentType: 'text' }, LIMIT_MS);
  if (!text) throw new Error(`${file} is missing beside the page`);
  return JSON.parse(text as string) as T;
}
