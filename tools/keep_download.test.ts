/*
 * Runs Electron's installer as a child process with the fetch replacement preloaded, against a
 * local server that can stop short, and checks from which byte each request starts. Both tests get
 * a folder and a server of their own, which go when the test ends. The part in that folder is what
 * one start of the installer leaves for the next.
 */
import { spawn } from 'node:child_process';
import { createHash, randomBytes } from 'node:crypto';
import { once } from 'node:events';
import { copyFileSync, mkdtempSync, readFileSync, rmSync, statSync, symlinkSync, writeFileSync } from 'node:fs';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { tmpdir } from 'node:os';
import { join, resolve } from 'node:path';
import { zipSync } from 'fflate';
import { expect, test, vi } from 'vitest';

const { version } = JSON.parse(readFileSync('node_modules/electron/package.json', 'utf8'));
const name = `electron-v${version}-linux-x64.zip`;
const program = randomBytes(300_000);
/**
 * Stored without compression, the archive is a little longer than the program's 300,000 bytes, so
 * cuts at 100,000 and 200,000 fall inside it.
 */
const zip = zipSync({ electron: program }, { level: 0 });

/** Electron's own installer in a folder of its own, and a server that sends no further than to the next of the ends. */
async function prepare(...ends: number[]) {
  const folder = mkdtempSync(join(tmpdir(), 'electron-'));
  symlinkSync(resolve('node_modules'), join(folder, 'node_modules'), 'junction');
  for (const file of ['install.js', 'package.json']) copyFileSync(`node_modules/electron/${file}`, join(folder, file));
  const checksums = { [name]: createHash('sha256').update(zip).digest('hex') };
  writeFileSync(join(folder, 'checksums.json'), JSON.stringify(checksums));

  const starts: number[] = [];
  const server = createServer(({ headers }, response) => {
    // `bytes=100000-` gives 100000; without a range header the match is null, which counts as 0.
    const start = Number(/\d+/.exec(headers.range ?? ''));
    starts.push(start);
    // The length promises all that is left. With an end given, fewer bytes follow and the client
    // waits until the connection closes; once `ends` is empty, `subarray` runs to the end of the
    // archive.
    response.writeHead(206, { 'content-length': zip.length - start }).write(zip.subarray(start, ends.shift()));
  });
  await once(server.listen(0, '127.0.0.1'), 'listening');
  const env = {
    ...process.env,
    ELECTRON_MIRROR: `http://127.0.0.1:${(server.address() as AddressInfo).port}/`,
    ELECTRON_INSTALL_PLATFORM: 'linux',
    ELECTRON_INSTALL_ARCH: 'x64',
    TMPDIR: folder,
    electron_config_cache: join(folder, 'cache'),
  };
  const command = ['--import', 'tsx', '--import', './tools/keep_download.ts', join(folder, 'install.js')];
  return {
    folder,
    starts,
    server,
    part: join(folder, name),
    install: () => spawn(process.execPath, command, { env, stdio: 'ignore' }),
    async [Symbol.asyncDispose]() {
      server.close();
      server.closeAllConnections();
      rmSync(folder, { recursive: true });
    },
  };
}

test('what has arrived of Electron is not fetched again, after a broken connection and at the next start', async () => {
  await using electron = await prepare(100_000, 200_000);
  const has_kept = (size: number) => vi.waitFor(() => expect(statSync(electron.part).size).toBe(size));
  const first = electron.install();
  await has_kept(100_000);
  // The part has grown from 0 to 100,000 bytes, so the same process asks again instead of failing.
  electron.server.closeAllConnections();
  await has_kept(200_000);
  first.kill();
  await once(first, 'exit');
  expect(await once(electron.install(), 'exit')).toEqual([0, null]);
  expect(electron.starts).toEqual([0, 100_000, 200_000]);
  expect(program.equals(readFileSync(join(electron.folder, 'dist/electron')))).toBe(true);
});

test('a damaged part is given up', async () => {
  await using electron = await prepare();
  // Seven bytes, so the first start asks from 7 and the joined file fails the checksum. Its exit
  // removes the part, and the second start asks from 0.
  writeFileSync(electron.part, 'damaged');
  expect(await once(electron.install(), 'exit')).toEqual([1, null]);
  expect(await once(electron.install(), 'exit')).toEqual([0, null]);
  expect(electron.starts).toEqual([7, 0]);
});
