// Renders the game's sounds and encodes them with the program "lame". Movies are built from the files, so only those who change a
// sound need it.
import { spawnSync } from 'node:child_process';
import { mkdir, mkdtemp, rm, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { createServer } from 'vite';

const RATE = 44_100;

/** A WAV file: one channel of 16 bits. */
function wav(samples) {
  const file = Buffer.alloc(44 + 2 * samples.length);
  file.write('RIFF', 0);
  file.writeUInt32LE(file.length - 8, 4);
  file.write('WAVEfmt ', 8);
  file.writeUInt32LE(16, 16);
  file.writeUInt16LE(1, 20);
  file.writeUInt16LE(1, 22);
  file.writeUInt32LE(RATE, 24);
  file.writeUInt32LE(2 * RATE, 28);
  file.writeUInt16LE(2, 32);
  file.writeUInt16LE(16, 34);
  file.write('data', 36);
  file.writeUInt32LE(2 * samples.length, 40);
  samples.forEach((sample, i) => file.writeInt16LE(Math.round(Math.max(-1, Math.min(1, sample)) * 32_767), 44 + 2 * i));
  return file;
}

// Better now than after half a minute of rendering.
const { error: missing } = spawnSync('lame', ['--version']);
if (missing) throw new Error('"lame" does not run. On Debian, "apt-get install lame" brings it.', { cause: missing });

const server = await createServer({
  appType: 'custom',
  server: { middlewareMode: true, ws: false, watch: null },
  optimizeDeps: { noDiscovery: true },
});
const { renderSounds } = await server.ssrLoadModule('/art/game/sounds/render.ts');
const { scoreSum } = await server.ssrLoadModule('/art/game/sounds/score.ts');
await mkdir('art/built/sounds', { recursive: true });
const folder = await mkdtemp(join(tmpdir(), 'sounds-'));
for (const [name, samples] of renderSounds()) {
  const source = join(folder, `${name}.wav`);
  await writeFile(source, wav(samples));
  // The information frame that lame writes tells players the exact length, so loops have no hole. It needs a real file for that.
  const options = ['--quiet', '-m', 'm', '-b', '56', '--resample', '44.1', '-q', '0'];
  const { status } = spawnSync('lame', [...options, source, `art/built/sounds/${name}.mp3`], {
    stdio: 'inherit',
  });
  if (status) throw new Error(`lame could not encode ${name}.`);
}
await writeFile('art/built/sounds/score.md5', scoreSum);
await rm(folder, { recursive: true });
await server.close();
