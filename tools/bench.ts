/** Runs the named benchmarks, or all of them, each in a process of its own. */
import { spawnSync } from 'node:child_process';
import { readdirSync } from 'node:fs';

/** What the benchmarks share. */
const HELPERS = /^(measure_|bars$|open_program$|report$|time_frames$)/;

const all = readdirSync('tools/bench')
  .filter((file) => file.endsWith('.ts'))
  .map((file) => file.slice(0, -'.ts'.length))
  .filter((name) => !HELPERS.test(name));
const names = process.argv.length > 2 ? process.argv.slice(2) : all;

if (names.some((name) => !all.includes(name))) {
  console.error(`npm run bench -- NAME ..., where NAME is one of: ${all.join(', ')}`);
  process.exit(1);
}

const failed = names.filter((name) => {
  console.log(`\n${name}`);
  return (
    spawnSync(process.execPath, [...process.execArgv, `tools/bench/${name}.ts`], { stdio: 'inherit' }).status !== 0
  );
});
if (failed.length > 0) {
  console.error(`\nNot met: ${failed.join(', ')}`);
  process.exitCode = 1;
}
