import { register } from '../kernel/class';
import { strict } from '../kernel/types';
import { URLRequest } from './URLRequest';
import { URLStream } from './URLStream';

/** Sends a request whose answer nobody waits for. One without an address is passed over. */
export function sendToURL(request: URLRequest | null): void {
  const asked = strict(request, URLRequest);
  if (asked && asked._url !== null) new URLStream().load(asked);
}
register(sendToURL, 'flash.net::sendToURL');
