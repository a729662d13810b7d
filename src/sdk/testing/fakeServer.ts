import { vi } from 'vitest';

interface Sent {
  method: string;
  url: string;
  headers: Record<string, string>;
  body: string;
}

/** Answers all requests of the page: with the text for the end of their address, or with status 500. It may only give files. */
export function fakeServer(replies: Record<string, string>, { refusesPost = false } = {}): Sent[] {
  const sent: Sent[] = [];
  class FakeRequest {
    status = 0;
    response: unknown = null;
    responseType = '';
    onloadend = (): void => {};
    private readonly now: Sent = { method: '', url: '', headers: {}, body: '' };
    open(method: string, url: string): void {
      Object.assign(this.now, { method, url });
    }
    setRequestHeader(name: string, value: string): void {
      this.now.headers[name] = value;
    }
    send(body: string | null): void {
      this.now.body = body ?? '';
      sent.push(this.now);
      const isRefused = refusesPost && this.now.method === 'POST';
      const reply = isRefused ? undefined : Object.entries(replies).find(([end]) => this.now.url.endsWith(end))?.[1];
      queueMicrotask(() => {
        this.status = reply === undefined ? 500 : 200;
        this.response = this.responseType === 'text' ? reply : new TextEncoder().encode(reply).buffer;
        this.onloadend();
      });
    }
    abort(): void {}
  }
  vi.stubGlobal('XMLHttpRequest', FakeRequest);
  return sent;
}
