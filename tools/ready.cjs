// Runs a TypeScript tool on a machine that has only Node: installs the packages first when they are missing or old.
// Old Nodes must be able to read this file to the end, to be named: no modules, no destructuring, no `??`.
const needed = require('../package.json').engines.node.replace('>=', '');
const own = process.versions.node;
if (own.localeCompare(needed, 'en', { numeric: true }) < 0) {
  console.error(`Tavlon needs Node ${needed} or newer. This is Node ${own}: get a newer one from https://nodejs.org`);
  process.exit(1);
}

const child_process = require('node:child_process');
const fs = require('node:fs');

const parent = process.ppid;
const installed = 'node_modules/.lock-copy';
const read = (path) => (fs.existsSync(path) ? fs.readFileSync(path, 'utf8') : '');

if (read(installed) !== read('package-lock.json')) {
  console.log('Installing packages ...');
  // With packages there already, only those that have changed are fetched.
  const install = fs.existsSync('node_modules') ? 'npm install --no-save' : 'npm ci';
  const command = `${install} --no-audit --no-fund --loglevel=error`;
  const result = child_process.spawnSync(command, { shell: true, stdio: 'inherit', timeout: 15 * 60 * 1000 });
  if (result.status !== 0) {
    console.error('The packages could not be installed: is this machine online?');
    process.exit(1);
  }
  fs.copyFileSync('package-lock.json', installed);
}
const tool = ['--import', 'tsx'].concat(process.argv.slice(2));
const child = child_process.spawn(process.execPath, tool, { stdio: 'inherit' });
// Unlike Ctrl+C, this reaches only one process.
process.on('SIGTERM', () => child.kill());
// npm passes it to the shell between them, which may end without passing it on.
const watch = setInterval(() => {
  if (process.ppid === parent) return;
  clearInterval(watch);
  child.kill();
}, 500);
child.on('exit', (status) => process.exit(status === null ? 1 : status));
