import { readdirSync, readFileSync } from 'node:fs';
import { posix } from 'node:path';
import { import_fault, joins_features, unit_of } from './layers.ts';

type Graph = Map<string, Set<string>>;

const SOURCE = /(?<!\.test)\.tsx?$/;
/** Static, dynamic and type imports alike. */
const IMPORT = /\b(?:from |import |import\()'([.#][^']*)'/g;
const aliases: Record<string, string> = JSON.parse(readFileSync('package.json', 'utf8')).imports;

function resolve(from: string, path: string) {
  if (path.startsWith('.')) return posix.join(posix.dirname(from), path);
  return posix.join(aliases[path] ?? (path.startsWith('#main/') ? path.slice(1) : `src/${path.slice(1)}`));
}

const link = (graph: Graph, from: string, to: string) => graph.set(from, (graph.get(from) ?? new Set()).add(to));

/** The shortest path from one node to another. */
function find_path(graph: Graph, from: string, to: string) {
  const paths = new Map([[from, [from]]]);
  for (const [node, path] of paths) {
    if (node === to) return path;
    for (const next of graph.get(node) ?? []) if (!paths.has(next)) paths.set(next, [...path, next]);
  }
}

/** Each cycle through an edge that `counts`, once. */
function find_cycles(graph: Graph, counts: (from: string, to: string) => boolean) {
  const cycles = new Map<string, string>();
  for (const [from, targets] of graph) {
    for (const to of targets) {
      const back = counts(from, to) && find_path(graph, to, from);
      if (back) cycles.set(back.toSorted().join(), `cycle: ${[from, ...back].join(' -> ')}`);
    }
  }
  return [...cycles.values()];
}

const sources = ['packages', 'src', 'dev', 'main', 'services']
  .flatMap((top) => readdirSync(top, { recursive: true, encoding: 'utf8' }).map((file) => `${top}/${file}`))
  .map((file) => file.replaceAll('\\', '/'))
  .filter((file) => SOURCE.test(file) && !/\/(testing|node_modules)\//.test(file));
const files: Graph = new Map();
const features: Graph = new Map();
const faults: string[] = [];
for (const from of sources) {
  for (const [, path = ''] of readFileSync(from, 'utf8').matchAll(IMPORT)) {
    const to = resolve(from, path);
    // Images and data are no code.
    if (!/\.tsx?$/.test(to)) continue;
    const fault = import_fault(from, to);
    if (fault) faults.push(`${from} -> ${to} ${fault}`);
    link(files, from, to);
    if (joins_features(from, to)) link(features, unit_of(from), unit_of(to));
  }
}
faults.push(...find_cycles(files, (from, to) => unit_of(from) !== unit_of(to)), ...find_cycles(features, () => true));
for (const fault of faults) console.error(fault);
process.exitCode = faults.length ? 1 : 0;
