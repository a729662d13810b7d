import { once } from 'node:events';
import { createServer, type IncomingMessage } from 'node:http';
import type { AddressInfo } from 'node:net';

/** Runs on the page: a portal's script that keeps the player's document on the server. */
function portalScript(): void {
  const send = async (options?: RequestInit): Promise<string> => {
    // Browsers hold back a request while the same one is open for their cache.
    const reply = await fetch('/datastore', { cache: 'no-store', ...options });
    if (!reply.ok) throw new Error('The portal is down');
    return reply.text();
  };
  const done = (): Promise<void> => Promise.resolve();
  const api = {
    startSession: done,
    startGame: done,
    endGame: done,
    postScore: done,
    showDialog: done,
    getCurrentEntity: () => null,
    postDatastore: (_: string, body: string) => send({ method: 'POST', body, keepalive: true }),
    getUserDatastore: async () => {
      const value = await send();
      return value ? [{ key: 'options', value }] : [];
    },
  };
  Object.assign(window, { SWAGAPI: { getInstance: () => api } });
}

async function readBody(request: IncomingMessage): Promise<string> {
  const parts: Buffer[] = [];
  for await (const part of request) parts.push(part as Buffer);
  return Buffer.concat(parts).toString();
}

export interface PortalServer {
  address: string;
  /** The player's document as the portal has it. */
  stored: string;
  state: 'up' | 'down' | 'silent';
  /** Everything that was asked for, in order. */
  requests: string[];
  close: () => void;
}

/** A page with the SDK on a portal that can fail. */
export async function startPortal(sdk: string): Promise<PortalServer> {
  const pages: Record<string, string> = {
    '/': `<body><script>(${portalScript.toString()})()</script><script src="/sdk.js"></script>`,
    '/sdk.js': sdk,
    '/SWConfig.json': '{ "api_key": "key" }',
  };
  const server = createServer(async (request, response) => {
    portal.requests.push(`${request.method} ${request.url}`);
    const page = pages[request.url!];
    if (page) {
      response.setHeader('Content-Type', request.url === '/sdk.js' ? 'text/javascript' : 'text/html');
      response.end(page);
    } else if (portal.state === 'silent') return;
    else if (portal.state === 'down' || request.url !== '/datastore') response.writeHead(503).end();
    else {
      if (request.method === 'POST') portal.stored = await readBody(request);
      response.end(portal.stored);
    }
  });
  server.listen(0, '127.0.0.1');
  await once(server, 'listening');
  const portal: PortalServer = {
    address: `http://localhost:${(server.address() as AddressInfo).port}/`,
    stored: '',
    state: 'up',
    requests: [],
    close() {
      server.closeAllConnections();
      server.close();
    },
  };
  return portal;
}
