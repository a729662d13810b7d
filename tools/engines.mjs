/**
 * Plays the built page in WebKit, the engine of iPhones, and in Firefox, from the title into the first battle. Reads what went wrong and
 * stores a picture. Then WebKit is closed and opened with a game in a frame of another site. Both browsers and `xvfb` come from Debian:
 * apt-get install webkit2gtk-driver firefox-esr xvfb
 */
import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { mkdir, mkdtemp, readFile, rm, writeFile } from 'node:fs/promises';
import { createServer } from 'node:http';
import { connect, createServer as createSocket } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { globSync } from 'tinyglobby';
import { eventually, playerOf } from '../e2e/player.mjs';

const PICTURES = 'e2e/dist/engines';
const types = { html: 'text/html', js: 'text/javascript', json: 'application/json', png: 'image/png' };

/** Runs before all scripts of the page. */
const noteErrors = `<script>
  window.complaints = [];
  addEventListener('error', event => complaints.push(event.message || 'a file is missing'), true);
  addEventListener('unhandledrejection', event => complaints.push(String(event.reason)));
  const { error } = console;
  console.error = (...values) => { complaints.push(values.join(' ')); error(...values); };
</script>`;

/** Runs in the game's page: how many battles the save tells, and whether one more is kept. */
async function winBattle() {
  while (!window.flash?.display.Stage.current) await new Promise(requestAnimationFrame);
  const { DataManager } = window.__318ade40bc7865bd40725ee67b03f772.Game.Manager;
  const record = new DataManager();
  if (!record.loadData()) record.resetGameData();
  const found = record.stat_total_battle++;
  record.saveData();
  // Browsers store it a little later.
  setTimeout(() => fetch(`/told?${found} ${record.__isKept}`), 1000);
}

/** What that has said. @type {string[]} */
const told = [];

async function servePage() {
  const server = createServer(async ({ url }, response) => {
    const { pathname, search } = new URL(url, 'http://page');
    const path = pathname.replace(/\/$/, '/index.html');
    const frame = `<iframe src="http://127.0.0.1:${server.address().port}/?frame" width="700" height="470">`;
    if (path === '/around') return response.setHeader('Content-Type', 'text/html').end(frame);
    if (path === '/told') return response.end(String(told.push(decodeURI(search.slice(1)))));
    try {
      const content = await readFile(`e2e/dist${path}`);
      const type = types[path.split('.').pop()] ?? 'application/octet-stream';
      response.setHeader('Content-Type', type);
      const first =
        search === '?frame' ? `<script>addEventListener('load', ${String(winBattle)})</script>` : noteErrors;
      response.end(path === '/index.html' ? String(content).replace('<head>', `<head>${first}`) : content);
    } catch {
      response.writeHead(404).end();
    }
  }).listen(0, '127.0.0.1');
  await once(server, 'listening');
  return server;
}

async function freePort() {
  const socket = createSocket().listen(0, '127.0.0.1');
  await once(socket, 'listening');
  const { port } = socket.address();
  socket.close();
  return port;
}

/** Starts a program, which ends with `stop`. */
function start(file, ...values) {
  const program = spawn(file, values, { stdio: 'ignore' });
  const isOver = once(program, 'exit').catch(error => {
    console.error(`${file} does not run: ${error.message}`);
    process.exit(1);
  });
  return async () => {
    program.kill();
    await isOver;
  };
}

/** Each engine answers the commands of the WebDriver standard, by a way of its own. */
const engines = {
  async WebKit() {
    const port = await freePort();
    const stop = start('WebKitWebDriver', `--port=${port}`);
    const send = async (path, body) => {
      const response = await fetch(`http://127.0.0.1:${port}/session${path}`, {
        method: body ? 'POST' : 'GET',
        body: body && JSON.stringify(body),
      });
      const { value } = await response.json();
      if (!response.ok) throw new Error(value.message || value.error);
      return value;
    };
    const { sessionId } = await eventually(
      () => send('', { capabilities: {} }),
      () => 'the driver does not answer',
    );
    const command = (path, body) => send(`/${sessionId}/${path}`, body);
    return {
      open: url => command('url', { url }),
      run: script => command('execute/sync', { script, args: [] }),
      act: actions => command('actions', { actions }),
      picture: () => command('screenshot'),
      async close() {
        await fetch(`http://127.0.0.1:${port}/session/${sessionId}`, { method: 'DELETE' });
        await stop();
      },
    };
  },

  async Firefox() {
    const port = await freePort();
    const profile = await mkdtemp(join(tmpdir(), 'firefox-'));
    await writeFile(join(profile, 'user.js'), `user_pref("marionette.port", ${port});`);
    const stop = start('firefox-esr', '--marionette', '--no-remote', '--profile', profile);
    const socket = await eventually(
      async () => {
        const opened = connect(port, '127.0.0.1');
        await once(opened, 'connect');
        return opened;
      },
      () => 'the browser does not answer',
    );

    // Messages are JSON behind their length in bytes. The first one introduces the browser.
    let received = Buffer.alloc(0);
    const waiting = [];
    socket.on('data', data => {
      received = Buffer.concat([received, data]);
      for (let colon; (colon = received.indexOf(':')) > 0;) {
        const end = colon + 1 + Number(received.subarray(0, colon));
        if (received.length < end) return;
        const message = JSON.parse(received.subarray(colon + 1, end));
        received = received.subarray(end);
        if (Array.isArray(message)) waiting.shift()(message);
      }
    });
    const command = async (name, values = {}) => {
      const text = JSON.stringify([0, 0, `WebDriver:${name}`, values]);
      socket.write(`${Buffer.byteLength(text)}:${text}`);
      const [, , error, result] = await new Promise(resolve => void waiting.push(resolve));
      if (error) throw new Error(error.message);
      return result?.value;
    };
    await command('NewSession');
    return {
      open: url => command('Navigate', { url }),
      run: script => command('ExecuteScript', { script, args: [], sandbox: null }),
      act: actions => command('PerformActions', { actions }),
      picture: () => command('TakeScreenshot', { full: false }),
      async close() {
        socket.destroy();
        await stop();
        await rm(profile, { recursive: true, force: true });
      },
    };
  },
};

const press = (x, y) => [
  { type: 'pointerMove', duration: 0, x: Math.round(x), y: Math.round(y) },
  { type: 'pointerDown', button: 0 },
  { type: 'pause', duration: 100 },
  { type: 'pointerUp', button: 0 },
];

async function play({ open, run, act }, url) {
  const { goToMap, goToBattle } = playerOf({
    run: (script, value) => run(`return (${String(script)})(${JSON.stringify(value)})`),
    press: (x, y) =>
      act([{ type: 'pointer', id: 'mouse', parameters: { pointerType: 'mouse' }, actions: press(x, y) }]),
  });
  await open(url);
  await goToMap();
  await goToBattle();
}

/** Opens a game in a frame of another site again and again. The driver's browser would keep nothing. */
async function startInFrame(port) {
  const home = await mkdtemp(join(tmpdir(), 'webkit-'));
  const folders = ['DATA', 'CACHE', 'CONFIG'].map(name => `XDG_${name}_HOME=${home}`);
  const [browser] = globSync('/usr/lib/*/webkit2gtk-4*/MiniBrowser');
  for (let i = 0; i < 4; i++) {
    const stop = start('env', ...folders, browser, `http://localhost:${port}/around`);
    await eventually(
      async () => told[i],
      () => 'the game in the frame says nothing',
    );
    await stop();
  }
  await rm(home, { recursive: true, force: true });
}

const server = await servePage();
await mkdir(PICTURES, { recursive: true });
for (const [name, startEngine] of Object.entries(engines)) {
  const engine = await startEngine();
  try {
    await play(engine, `http://127.0.0.1:${server.address().port}/`);
  } catch (error) {
    console.error(`${name}: ${error.message}`);
    process.exitCode = 1;
  }
  const complaints = await engine.run('return window.complaints');
  for (const complaint of complaints) console.error(`${name}: ${complaint}`);
  if (complaints.length) process.exitCode = 1;
  const file = `${PICTURES}/${name}.png`;
  await writeFile(file, await engine.picture(), 'base64');
  console.log(`${name}: ${await engine.run('return navigator.userAgent')}, picture in ${file}`);
  await engine.close();
}
await startInFrame(server.address().port);
console.log(
  `WebKit, in a frame of another site: battles found at each start, and whether one more is kept: ${told.join()}`,
);
if (told.join() !== '0 true,1 true,2 true,3 true') process.exitCode = 1;
server.close();
