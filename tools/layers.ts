/** Who may import whom. docs/architecture.md explains the layers; `check_layers.ts` holds the code to them. */

/** Every folder of `src/` that is not named here is a feature. Features may import each other, but not in a cycle. */
const FEATURES = 'features';

/** Bottom first: a layer imports only from those before it. */
const LAYERS = [
  'packages',
  'src/locales',
  'src/app',
  'src/ui_kit',
  'src/assets/resources',
  'src/document',
  'src/blocks',
  'src/stage',
  'src/runtime',
  FEATURES,
  'src/editor',
  'src/start',
  'dev',
];

/** They run outside the page, and import nothing of it. */
const APART = /^(main|services)\//;
/** A slice or its actions hold only data: any layer of the page may import them. */
const SLICE = /_(states?|actions)\.ts$/;
/** The painters get and give plain data; only their feature files know the project. */
const PAINTER = /^src\/(midi_)?painter\//;
const PAINTER_WIRING = /^src\/\w+\/(feature\/|\w+_feature\.tsx?$)/;
const PROJECT = /^src\/(document|blocks|stage|runtime|files)\//;

/** The folder that counts as one in the layers: a layer, a package, or a feature. */
export function unit_of(file: string) {
  const [top = '', first = '', second = ''] = file.split('/');
  if (top !== 'src' && top !== 'packages') return top;
  return ['assets', 'media'].includes(first) ? `${top}/${first}/${second}` : `${top}/${first}`;
}

function rank(file: string) {
  const index = LAYERS.findIndex((layer) => file.startsWith(`${layer}/`));
  return index < 0 ? LAYERS.indexOf(FEATURES) : index;
}

/** Why `from` may not import `to`, if it may not. */
export function import_fault(from: string, to: string) {
  if (APART.test(from)) return /^(src|dev)\//.test(to) ? 'imports the page' : undefined;
  // The page knows the desktop process by the types of its bridge.
  if (APART.test(to)) return to === 'main/desktop_api.ts' && from.startsWith('src/') ? undefined : 'leaves the page';
  if (from.startsWith('packages/')) return unit_of(from) === unit_of(to) ? undefined : 'leaves its package';
  if (PAINTER.test(from) && !PAINTER_WIRING.test(from) && PROJECT.test(to)) return 'lets a painter know the project';
  return rank(to) > rank(from) && !SLICE.test(to) ? 'runs upward' : undefined;
}

/** Whether the import makes one feature depend on another. */
export const joins_features = (from: string, to: string) =>
  [from, to].every((file) => file.startsWith('src/') && LAYERS[rank(file)] === FEATURES) &&
  unit_of(from) !== unit_of(to) &&
  !SLICE.test(to);
