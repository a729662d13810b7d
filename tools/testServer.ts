import type { IncomingMessage, ServerResponse } from 'node:http';
import { text } from 'node:stream/consumers';
import type { Plugin } from 'vite';
import { WebSocketServer } from 'ws';
import { spareMs } from './patience.mjs';

type Answer = (response: ServerResponse, request: IncomingMessage, query: URLSearchParams) => void | Promise<void>;

/** Requests to `/test-server/hang` whose callers still wait. */
let hanging = 0;

const answers: Record<string, Answer> = {
  /** Tells what was asked, and how. */
  async echo(response, request) {
    const { method, url, headers } = request;
    response.setHeader('X-Test', 'a: b');
    response.end(JSON.stringify({ method, query: url!.split('?')[1], headers, body: await text(request) }));
  },
  status(response, request, query) {
    response.statusCode = Number(query.get('code'));
    response.end(query.get('body'));
  },
  redirect(response) {
    response.writeHead(302, { location: 'echo?redirected' }).end();
  },
  /** All 256 bytes, the first half at once and the rest when the browser has it. */
  slow(response) {
    const bytes = Uint8Array.from({ length: 256 }, (_, i) => i);
    // The browser holds back the first bytes of a type that it has to guess.
    response.writeHead(200, { 'Content-Length': 256, 'Content-Type': 'image/x-test' });
    response.write(bytes.subarray(0, 128));
    setTimeout(() => response.end(bytes.subarray(128)), 200);
  },
  /** Hangs up in the middle of a sentence. */
  broken(response) {
    response.setHeader('Content-Length', 256);
    response.write('half');
    setTimeout(() => response.destroy(), 50);
  },
  hang(response) {
    hanging++;
    response.on('close', () => hanging--);
  },
  hanging(response) {
    response.end(String(hanging));
  },
  async spare(response) {
    response.end(String(await spareMs()));
  },
};

/**
 * What tests in the browser load from: `/test-server/echo` and the other answers above. The WebSocket `/test-server/echo` sends
 * every message back, as the same kind, except the text "bye", with which it closes.
 */
export function testServer(): Plugin {
  const prefix = '/test-server/';
  return {
    name: 'test-server',
    configureServer({ config, middlewares, httpServer }) {
      // Each test file loads the same modules anew. Where the tests run once, the browser needn't ask whether they have changed.
      if (process.argv.includes('run'))
        config.server.headers = { ...config.server.headers, 'Cache-Control': 'max-age=3600' };
      middlewares.use(prefix, (request, response, next) => {
        const { pathname, searchParams } = new URL(request.url!, 'http://localhost');
        const answer = answers[pathname.slice(1)];
        // Other hosts may not read it, and the next answer may be another one.
        response.removeHeader('Access-Control-Allow-Origin');
        response.removeHeader('Cache-Control');
        if (answer) void answer(response, request, searchParams);
        else next();
      });
      const sockets = new WebSocketServer({ noServer: true });
      sockets.on('connection', socket => {
        socket.on('message', (data, isBinary) => {
          if (String(data) === 'bye') socket.close();
          else socket.send(data, { binary: isBinary });
        });
      });
      httpServer?.on('upgrade', (request, socket, head) => {
        if (request.url === `${prefix}echo`)
          sockets.handleUpgrade(request, socket, head, connection => sockets.emit('connection', connection));
      });
    },
  };
}
