import { existsSync, readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';

const RULE = '='.repeat(100);
const read = (path: string) => readFileSync(path, 'utf8').trim();
const notice = (title: string, text: string) => `${RULE}\n${title}\n${RULE}\n\n${text}\n`;

/** Files with such a name in a folder and below it, outside other packages. */
function find_files(folder: string, name: RegExp): string[] {
  return readdirSync(folder, { withFileTypes: true }).flatMap((entry) => {
    const path = join(folder, entry.name);
    if (entry.isDirectory()) return entry.name === 'node_modules' ? [] : find_files(path, name);
    return name.test(entry.name) ? [path] : [];
  });
}

/** A package may hold more than one license: those of the codecs or fonts in it, too. */
function package_notice(folder: string) {
  const { name, version, license, licenses, author } = JSON.parse(read(join(folder, 'package.json')));
  const files = find_files(folder, /^(licen[cs]e|copying|notice|ofl)\b(?!.*\.([cm]?[jt]s|json|map)$)/i);
  const texts = [...new Set(files.map(read))];
  const kind = license?.type ?? license ?? licenses?.[0]?.type;
  if (!kind && !texts.length) throw new Error(`${name} names no license, so it cannot be shipped.`);
  const summary = `License: ${kind}${author ? `\nAuthor: ${author.name ?? author}` : ''}`;
  return notice(`${name} ${version}`, texts.join('\n\n') || summary);
}

/**
 * The notices of all that the program ships from others: every package that is not only for development, and every
 * file `LICENSE-<source>.txt` that lies beside the icons, art, sounds or fonts that it covers.
 */
export function license_notices() {
  const locked: Record<string, { dev?: boolean }> = JSON.parse(read('package-lock.json')).packages;
  const shipped = Object.keys(locked).filter((path) => path && !locked[path]?.dev && existsSync(path));
  const materials = ['packages', 'resources', 'src'].flatMap((folder) => find_files(folder, /^LICENSE-.+\.txt$/));
  return [
    'Tavlon contains the following work of others.\n',
    ...materials.map((path) => notice(path.replace(/^.*LICENSE-|\.txt$/g, ''), read(path))),
    ...shipped.map(package_notice),
  ].join('\n');
}
