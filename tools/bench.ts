import { existsSync, readdirSync } from 'node:fs';
import { pathToFileURL } from 'node:url';

const name = process.argv[2] ?? '';
const file = `tools/bench/${name}.ts`;
if (existsSync(file)) await import(pathToFileURL(file).href);
else {
  const names = existsSync('tools/bench') ? readdirSync('tools/bench').map((n) => n.replace(/\.ts$/, '')) : [];
  console.error(`npm run bench -- NAME, where NAME is one of: ${names.join(', ')}`);
  process.exitCode = 1;
}
