/** Builds this system's installer into release/. Further arguments go to electron-builder. */
import { spawnSync } from 'node:child_process';
import { cpSync, mkdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { join, resolve } from 'node:path';
import { build_all } from '../build.ts';

/** The program as it is installed. */
const APP = 'build/app';
const TOOL = 'tools/package';
const SHIPPED = ['build/main', 'build/page', 'main/icons'];
/** SQLite and the face service load their files at run time; all other packages are in the bundles. */
const UNBUNDLED = /^@(photostructure|vladmandic|tensorflow)\//;

type Manifest = { name: string; version: string } & Record<'dependencies' | 'devDependencies', Record<string, string>>;

function check({ status }: { status: number | null }) {
  if (status !== 0) process.exit(status ?? 1);
}

const npm = (command: string, cwd: string) =>
  check(spawnSync(`npm ${command} --no-audit --no-fund --loglevel=error`, { cwd, shell: true, stdio: 'inherit' }));

const { name, version, dependencies, devDependencies }: Manifest = JSON.parse(readFileSync('package.json', 'utf8'));

await build_all();
rmSync(APP, { recursive: true, force: true });
mkdirSync(APP);
for (const folder of SHIPPED) cpSync(folder, join(APP, folder), { recursive: true });
const manifest = {
  name,
  version,
  description: 'Make games, stories and music from blocks',
  author: 'Tavlon',
  homepage: JSON.parse(readFileSync('resources/client_config.json', 'utf8')).home,
  desktopName: `${name}.desktop`,
  main: 'build/main/main.cjs',
  dependencies: Object.fromEntries(Object.entries(dependencies).filter(([one]) => UNBUNDLED.test(one))),
};
writeFileSync(join(APP, 'package.json'), JSON.stringify(manifest, null, 2));
npm('install --ignore-scripts', APP);

npm('ci --include=dev', TOOL);
const builder = [
  join(TOOL, 'node_modules/electron-builder/cli.js'),
  ...['--projectDir', APP, '--config', resolve(TOOL, 'electron-builder.yml'), '--publish', 'never'],
  `--config.electronVersion=${devDependencies.electron}`,
];
const built = spawnSync(process.execPath, [...builder, ...process.argv.slice(2)], { stdio: 'inherit' });
if (built.status !== 0)
  console.error(
    'No installer was built. Electron and the tools for it come from github.com: can this machine reach it?',
  );
check(built);
