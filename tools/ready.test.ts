import { spawn, spawnSync } from 'node:child_process';
import { once } from 'node:events';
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
