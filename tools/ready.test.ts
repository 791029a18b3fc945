import { spawn, spawnSync } from 'node:child_process';
import { once } from 'node:events';
import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { delimiter, join } from 'node:path';
import { createInterface } from 'node:readline';
import { text } from 'node:stream/consumers';
import { expect, test } from 'vitest';

/** Longer than a test may take; then it ends by itself, whatever happens. */
const TOOL = 'setTimeout(() => {}, 90_000); console.log("runs")';

test('a tool ends when the shell is ended in which npm has started it', async () => {
  // The last word keeps the shell from becoming the tool itself. Here are no packages to look after.
  const shell = spawn('sh', ['-c', 'node ready.cjs -e "$0"; exit', TOOL], { cwd: import.meta.dirname });
  await once(shell.stdout, 'data');
  const has_ended = once(shell.stdout, 'close');
  shell.kill();
  await has_ended;
});

test.each(['4.9.1', '18.20.8', '20.9.0'])('Node %s is named as too old before anything is installed', (version) => {
  const pretend = `Object.defineProperty(process, 'versions', { value: { node: '${version}' } }); require('./ready.cjs')`;
  const { status, stdout, stderr } = spawnSync('node', ['-e', pretend], { cwd: import.meta.dirname, encoding: 'utf8' });
  expect({ status, stdout }).toEqual({ status: 1, stdout: '' });
  expect(stderr).toMatch(`This is Node ${version}: get a newer one`);
});

/** In place of npm, which would ask the internet: it says what it is asked for, and is done once it is online. */
const NPM = `#!/usr/bin/env node
console.log('npm', process.argv[2]);
setInterval(() => require('node:fs').existsSync('online') && process.exit(), 20);`;

test('packages are installed by one start at a time, anew after that was cut short, and otherwise only what has changed', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'ready-'));
  const write = (name: string, content: string) => writeFileSync(join(folder, name), content, { mode: 0o755 });
  mkdirSync(join(folder, 'node_modules'));
  write('npm', NPM);
  write('package-lock.json', 'first');
  const env = { ...process.env, PATH: [folder, process.env.PATH].join(delimiter) };
  const start = () => {
    const command = [join(import.meta.dirname, 'ready.cjs'), '-e', '0'];
    return spawn(process.execPath, command, { cwd: folder, env, stdio: ['ignore', 'pipe', 'ignore'] });
  };

  const cut = start();
  const lines = createInterface(cut.stdout)[Symbol.asyncIterator]();
  await lines.next();
  expect(await lines.next()).toEqual({ done: false, value: 'npm ci' });
  cut.kill('SIGKILL');
  // The output closes when npm has ended, too.
  expect(await lines.next()).toMatchObject({ done: true });

  const both = [start(), start()];
  const outputs = both.map(({ stdout }) => text(stdout));
  await Promise.all(both.map(({ stdout }) => once(stdout, 'data')));
  write('online', '');
  expect((await Promise.all(outputs)).join('').match(/npm .*/g)).toEqual(['npm ci']);

  write('package-lock.json', 'second');
  expect(await text(start().stdout)).toMatch('npm install');
  expect(await text(start().stdout)).toBe('');
  rmSync(folder, { recursive: true });
});
