import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { existsSync, mkdirSync, readFileSync, rmSync } from 'node:fs';
import { setTimeout as wait } from 'node:timers/promises';
import { ready_chromium } from './chromium.ts';

/** A check that has not ended by then (ms) never will, also on a busy machine. */
const TIME_LIMIT = 45 * 60_000;
const counts = { passed: 0, failed: 0 };

/** Runs one check beside the others and shows its output only when it fails. */
async function check(name: string, ...command: string[]) {
  const start = performance.now();
  const child = spawn(process.execPath, command, {
    stdio: ['ignore', 'pipe', 'pipe'],
    timeout: TIME_LIMIT,
    killSignal: 'SIGKILL',
  });
  let output = '';
  for (const stream of [child.stdout, child.stderr]) stream.on('data', (text) => (output += text));
  const closed = once(child, 'close');
  const ok = await new Promise<boolean>((done) => child.on('exit', (code) => done(code === 0)));
  // The rest of its output, unless a program that it left behind holds on to that.
  await Promise.race([closed, wait(1000)]);
  for (const stream of [child.stdout, child.stderr]) stream.destroy();
  console.log(`${ok ? 'ok    ' : 'FAILED'}  ${name} (${((performance.now() - start) / 1000).toFixed(1)} s)`);
  if (!ok) console.log(output);
  return ok;
}

type TestReport = {
  numPassedTests: number;
  numFailedTests: number;
};

const count = (ok: boolean) => void (ok ? counts.passed++ : counts.failed++);

/** Counts single tests; a test file that cannot run, or a run that ends early, counts as one failure. */
async function run_tests(project: string, ...options: string[]) {
  const report = `.cache/${project}-tests.json`;
  rmSync(report, { force: true });
  const reporters = ['--reporter=default', '--reporter=json', `--outputFile.json=${report}`];
  const ok = await check(
    `${project} tests`,
    'node_modules/vitest/vitest.mjs',
    'run',
    '--project',
    project,
    ...reporters,
    ...options,
  );
  const result = existsSync(report) ? JSON.parse(readFileSync(report, 'utf8')) : {};
  const { numPassedTests = 0, numFailedTests = 0 } = result as Partial<TestReport>;
  counts.passed += numPassedTests;
  counts.failed += numFailedTests || (ok ? 0 : 1);
}

mkdirSync('.cache', { recursive: true });
const browser_ready = ready_chromium();

/** These take longest, and each page keeps more than one core busy. */
async function test_built_page() {
  const is_built = await check('build', '--import', 'tsx', 'tools/build.ts');
  count(is_built);
  if (is_built && browser_ready) await run_tests('browser', '--maxWorkers=75%');
  else counts.failed++;
}

await Promise.all([
  test_built_page(),
  check('format and lint', 'node_modules/@biomejs/biome/bin/biome', 'ci', '--colors=off', '.').then(count),
  check('layers', '--import', 'tsx', 'tools/check_layers.ts').then(count),
  check('types', 'node_modules/typescript/bin/tsc', '--noEmit').then(count),
  // They fill the cores that the others leave idle.
  run_tests('unit', '--maxWorkers=50%'),
]);
console.log(`${counts.passed} passed, ${counts.failed} failed`);
process.exitCode = counts.failed ? 1 : 0;
