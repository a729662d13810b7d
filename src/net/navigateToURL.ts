import { register } from '../kernel/class';
import { warn } from '../kernel/log';
import { as, strict } from '../kernel/types';
import { URLRequest } from './URLRequest';
import { URLVariables } from './URLVariables';

/** Addresses that run in the page that opens them. */
const scripts = new Set(['javascript:', 'vbscript:']);

/** Whether an address may not be opened, which is logged. A window would show a text from a `data:` address as a page of ours; frames don't. */
export function isRefused(url: string, isFramed = false): boolean {
  try {
    // Browsers pass over blanks and control characters, so the text alone tells nothing.
    const { protocol } = new URL(url, document.baseURI);
    if (!scripts.has(protocol) && (isFramed || protocol !== 'data:')) return false;
  } catch {
    return false;
  }
  warn(`"${url.slice(0, 40)}" is not opened: it would run in the page.`);
  return true;
}

/** Names and values that a form can send. */
function fieldsOf(data: unknown): Record<string, unknown> {
  const fields: Record<string, unknown> = Object.create(null);
  const isObject = typeof data === 'object' && data !== null;
  const prototype = isObject && Object.getPrototypeOf(data);
  if (isObject && (prototype === Object.prototype || prototype === null || data instanceof URLVariables))
    for (const [name, value] of Object.entries(data)) fields[name] = value;
  return fields;
}

/** Opens an address in a window of the page, another one unless its name says otherwise. */
export function navigateToURL(request: URLRequest | null, window: string | null = null): void {
  const asked = strict(request, URLRequest);
  const target = as(window, String) || '_blank';
  if (!asked) return;
  const url = asked.url ?? '';
  if (isRefused(url)) return;
  // Forms know no other methods.
  const method = asked.method?.toUpperCase() === 'POST' ? 'POST' : 'GET';
  const fields = fieldsOf(asked.data);
  // A form that is sent with GET replaces the query of its address.
  const [address = ''] = url.split('#');
  if (method === 'GET' && address.includes('?')) Object.assign(fields, fieldsOf(new URLVariables(address)));
  const form = document.createElement('form');
  Object.assign(form, { method, action: url, target });
  const inputs = Object.entries(fields).map(([name, value]) =>
    Object.assign(document.createElement('input'), { type: 'hidden', name, value: String(value) }),
  );
  form.append(...inputs);
  document.body.append(form);
  // A field named "submit" or "remove" hides the form's own method.
  HTMLFormElement.prototype.submit.call(form);
  document.body.removeChild(form);
}
register(navigateToURL, 'flash.net::navigateToURL');
