// Runs a TypeScript tool on a machine that has only Node: installs the packages first when they are missing or old.
import { spawn, spawnSync } from 'node:child_process';
import { copyFileSync, existsSync, readFileSync } from 'node:fs';

const parent = process.ppid;
const installed = 'node_modules/.lock-copy';
const read = (path) => (existsSync(path) ? readFileSync(path, 'utf8') : '');

if (read(installed) !== read('package-lock.json')) {
  console.log('Installing packages ...');
  // With packages there already, only those that have changed are fetched.
  const install = existsSync('node_modules') ? 'npm install --no-save' : 'npm ci';
  const command = `${install} --no-audit --no-fund --loglevel=error`;
  const { status } = spawnSync(command, { shell: true, stdio: 'inherit', timeout: 15 * 60_000 });
  if (status !== 0) {
    console.error('The packages could not be installed: is this machine online?');
    process.exit(1);
  }
  copyFileSync('package-lock.json', installed);
}
const [tool, ...rest] = process.argv.slice(2);
const child = spawn(process.execPath, ['--import', 'tsx', tool, ...rest], { stdio: 'inherit' });
// Unlike Ctrl+C, this reaches only one process.
process.on('SIGTERM', () => child.kill());
// npm passes it to the shell between them, which may end without passing it on.
const watch = setInterval(() => {
  if (process.ppid === parent) return;
  clearInterval(watch);
  child.kill();
}, 500);
child.on('exit', (status) => process.exit(status ?? 1));
