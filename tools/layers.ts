/** Who may import whom. docs/architecture.md explains the layers; `check_layers.ts` holds the code to them. */

/** Bottom first: a layer imports only from those before it. */
const LAYERS = [
  'packages',
  'src/locales',
  'src/app',
  'src/ui_kit',
  'src/assets',
  'src/document',
  'src/blocks',
  'src/stage',
  'src/runtime',
  'src/files',
  'src/features',
  'src/editor',
  'src/start',
  'dev',
];

/** They run outside the page, and import nothing of it. */
const APART = /^(main|services)\//;
/** Slices and their actions hold only data: features may import each other's in a cycle. */
const SLICE = /_(states?|actions)\.ts$/;
/** The painters get and give plain data; only their feature files know the project. */
const PAINTER = /^src\/features\/(midi_)?painter\/(?!feature\/|\w+_feature\.tsx?$)/;
const PROJECT = /^src\/(document|blocks|stage|runtime|files)\//;

/** The folder that counts as one: a layer, a package or a feature. */
export const unit_of = (file: string) => /^(packages\/\w+|src\/features\/\w+|src\/\w+|\w+)/.exec(file)?.[0] ?? file;

const rank = (file: string) => LAYERS.findIndex((layer) => file.startsWith(`${layer}/`));

/** Why `from` may not import `to`, if it may not. */
export function import_fault(from: string, to: string) {
  if (APART.test(from)) return /^(src|dev)\//.test(to) ? 'imports the page' : undefined;
  // The page knows the desktop process by the types of its bridge.
  if (APART.test(to)) return to === 'main/desktop_api.ts' && from.startsWith('src/') ? undefined : 'leaves the page';
  if (rank(from) < 0) return 'is in no layer';
  if (from.startsWith('packages/')) return unit_of(from) === unit_of(to) ? undefined : 'leaves its package';
  if (PAINTER.test(from) && PROJECT.test(to)) return 'lets a painter know the project';
  return rank(to) > rank(from) ? 'runs upward' : undefined;
}

/** Whether the import makes one feature depend on another. */
export const joins_features = (from: string, to: string) =>
  [from, to].every((file) => file.startsWith('src/features/')) && unit_of(from) !== unit_of(to) && !SLICE.test(to);
