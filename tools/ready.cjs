// Runs a TypeScript tool on a machine that has only Node: installs the packages first when they are missing or old.
// Old Nodes must be able to read this file to the end, to be named: no modules, no destructuring, no `??`.
const needed = require('../package.json').engines.node.replace('>=', '');
const own = process.versions.node;
if (own.localeCompare(needed, 'en', { numeric: true }) < 0) {
  console.error(`Tavlon needs Node ${needed} or newer. This is Node ${own}: get a newer one from https://nodejs.org`);
  process.exit(1);
}

// What builds takes the rest of such a path for part of a URL.
if (/[#?]/.test(process.cwd())) {
  console.error(`Tavlon cannot be built where a folder has # or ? in its name: ${process.cwd()}. Rename that folder.`);
  process.exit(1);
}

const child_process = require('node:child_process');
const fs = require('node:fs');

const parent = process.ppid;
const installed = 'node_modules/.lock-copy';
/** Names the start that installs packages, as two at once would ruin each other's. */
const installer = '.cache/installer';
/** So long (ms) an installation may take. */
const PATIENCE = 15 * 60 * 1000;

function read(path) {
  try {
    return fs.readFileSync(path, 'utf8');
  } catch (_error) {
    return '';
  }
}

function is_installing() {
  const id = Number(read(installer));
  try {
    return id > 0 && Date.now() - fs.statSync(installer).mtimeMs < PATIENCE && process.kill(id, 0);
  } catch (_error) {
    return false;
  }
}

function install() {
  // npm takes half a package for a whole one. So this file is there only while all of them are whole.
  const command = fs.existsSync(installed) ? 'npm install --no-save' : 'npm ci';
  fs.rmSync(installed, { force: true });
  // After Ctrl+C npm would go on for a minute, beside the next start. It ends when this process has ended.
  const leash = `setInterval(() => { try { process.kill(${process.pid}, 0) } catch { process.kill(process.pid, 9) } }, 200).unref()`;
  const options = `${process.env.NODE_OPTIONS || ''} --import=data:text/javascript,${encodeURIComponent(leash)}`;
  // Where NODE_ENV is "production", npm would leave out what builds.
  const result = child_process.spawnSync(`${command} --include=dev --no-audit --no-fund --loglevel=error`, {
    shell: true,
    stdio: 'inherit',
    timeout: PATIENCE,
    env: Object.assign({}, process.env, { NODE_OPTIONS: options }),
  });
  if (result.status !== 0) {
    console.error('The packages could not be installed: is this machine online?');
    process.exit(1);
  }
  fs.copyFileSync('package-lock.json', installed);
  fs.rmSync(installer);
}

const are_installed = () => read(installed) === read('package-lock.json');
if (!are_installed()) {
  console.log('Installing packages ...');
  fs.mkdirSync('.cache', { recursive: true });
  const name = String(process.pid);
  const pause = new Int32Array(new SharedArrayBuffer(4));
  while (!are_installed()) {
    if (read(installer) === name) install();
    else if (!is_installing()) fs.writeFileSync(installer, name);
    // Of those that come at once, the last to write is still named after this.
    Atomics.wait(pause, 0, 0, 500);
  }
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
child.on('exit', (status, signal) => {
  // So the system ends whoever takes the last memory, without a word.
  if (signal === 'SIGKILL')
    console.error('The system has ended Tavlon. Is the memory full? Close other programs, then try again.');
  process.exit(status === null ? 1 : status);
});
