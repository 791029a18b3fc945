import { create_registry } from '#app/registry.ts';
import type { BlockShowState, ToolboxSwitch } from '../project_document.ts';

/** What files say of an extension's category: its switch, and its place in the lists for older programs. */
export const toolbox_record = create_registry<{ shown_by: ToolboxSwitch; place?: number }>('recorded category');

const basic_order = [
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
];

/** The order of the categories as a saved project carries it. */
export function get_toolbox_order(): string[] {
  const place_of = (key: string) => toolbox_record.get(key).place ?? Number.MAX_VALUE;
  return [...basic_order, ...[...toolbox_record.entries.keys()].sort((a, b) => place_of(a) - place_of(b))];
}

/** Names of categories in older documents, where variables and lists were one category. */
const OLDER_NAMES: Record<string, string> = { physics: 'physic', variable: 'data', list: 'data' };

export const to_older_names = (order: string[]) => order.map((key) => OLDER_NAMES[key] ?? key);

/** The switches of the extension categories, all off. One that a document lacks is off, too. */
export const default_toolbox_show_state = () =>
  ({
    current_type: '',
    ...Object.fromEntries([...toolbox_record.entries.values()].map(({ shown_by }) => [shown_by, false])),
  }) as BlockShowState;

/** What a new project says of the toolbox. */
export const default_toolbox = () => ({
  toolbox: {
    ...default_toolbox_show_state(),
    current_type: 'procedure',
    lang: false,
    cellphone: false,
    pen: false,
  },
  toolbox_order: to_older_names(get_toolbox_order()),
  last_toolbox_order: get_toolbox_order(),
});
