import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { test } from 'vitest';

/** Longer than a test may take; then it ends by itself, whatever happens. */
const TOOL = 'setTimeout(() => {}, 90_000); console.log("runs")';

test('a tool ends when the shell is ended in which npm has started it', async () => {
  // The last word keeps the shell from becoming the tool itself. Here are no packages to look after.
  const shell = spawn('sh', ['-c', 'node ready.mjs -e "$0"; exit', TOOL], { cwd: import.meta.dirname });
  await once(shell.stdout, 'data');
  const has_ended = once(shell.stdout, 'close');
  shell.kill();
  await has_ended;
});
