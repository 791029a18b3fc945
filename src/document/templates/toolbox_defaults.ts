import { type BlockShowState, TOOLBOX_SWITCHES } from '../project_document.ts';

const category_order = [
  'event',
  'control',
  'action',
  'appearance',
  'audio',
  'pen',
  'sensing',
  'operator',
  'variable',
  'list',
  'procedure',
  'physics',
  'cloud_variable',
  'cloud_list',
  'advanced',
  'ai_lab',
  'ai_game',
  'cognitive',
  'camera',
  'video',
  'fenn',
  'arduino',
  'weeemake',
  'microbit',
  'ai',
  'midimusic',
];

/** Names of categories in older documents, where variables and lists were one category. */
const OLDER_NAMES: Record<string, string> = { physics: 'physic', variable: 'data', list: 'data' };

export const to_older_names = (order: string[]) => order.map((key) => OLDER_NAMES[key] ?? key);

/** What a new project says of the toolbox: every extension switched off. */
export const default_toolbox = () => ({
  toolbox: {
    current_type: 'procedure',
    ...Object.fromEntries(TOOLBOX_SWITCHES.map((name) => [name, false])),
  } as BlockShowState,
  toolbox_order: to_older_names(category_order),
  last_toolbox_order: [...category_order],
});
