import { is_desktop_offline_mode } from '#app/desktop/desktop_bridge.ts';
import { Plyk } from '#plyk';
import { category_entries, type ToolboxCategoryKey } from './categories.ts';
import type { Category } from './category.ts';

/** Stands for a gap in lists of blocks. */
export const SEPARATOR = '-----';

/** A category as the toolbox and the panels show it, in the language of the moment. */
export type ToolboxCategory = {
  /** Its key. */
  id: ToolboxCategoryKey;
  category_name: string;
  color: string;
  icon: string;
  /** The kind of its flyout. */
  custom?: string;
  category?: 'HARDWARE';
  /** Block types and separators from top to bottom. */
  blocks: string[];
};

/** Categories by key, from top to bottom. */
type CategoryTable = Record<ToolboxCategoryKey, ToolboxCategory>;

/** The maker's services do their work. */
const online_only_blocks = [
  'translate',
  'translate_result',
  'play_words_audio',
  'play_words_audio_wait',
  'voice_recognition',
  'self_ask_listen',
  'get_voice_answer',
  'self_ask_record',
  'play_ask_record',
  'turn_on_the_qrcode_camera',
  'display_recognition_result',
  'get_recognition_result',
];

/** Block types with a gap between groups. Without the maker's services what needs them is left out. */
export function list_blocks(groups: string[][], with_online = !is_desktop_offline_mode()): string[] {
  const shown = groups
    .map((types) => types.filter((type) => with_online || !online_only_blocks.includes(type)))
    .filter((types) => types.length > 0);
  return shown.flatMap((types, index) => (index > 0 ? [SEPARATOR, ...types] : types));
}

function make_table(groups_of: (category: Category) => string[][]): CategoryTable {
  return Object.fromEntries(
    category_entries.map(([id, category]): [ToolboxCategoryKey, ToolboxCategory] => [
      id,
      {
        id,
        category_name: Plyk.Msg[category.message] ?? '',
        color: Plyk.Msg[category.colour] ?? '',
        icon: category.icon,
        ...(category.flyout && { custom: category.flyout }),
        ...(category.is_board && { category: 'HARDWARE' }),
        blocks: list_blocks(groups_of(category)),
      },
    ]),
  ) as CategoryTable;
}

/** A new table of what the scripts of actors can do. */
export const get_sprite_toolbox_categories = () => make_table(({ blocks }) => blocks);

/** A new table of what the scripts of scenes can do. */
export const get_scene_toolbox_categories = () =>
  make_table(({ blocks, scene_blocks, not_in_scenes }) => (not_in_scenes ? [] : (scene_blocks ?? blocks)));

/** The name of each category in reports. The search stands in no table: it is added when it opens. */
export const toolbox_category_info = {
  ...(Object.fromEntries(category_entries.map(([id, { report }]) => [id, { name: report, id }])) as {
    [K in ToolboxCategoryKey]: { name: string; id: K };
  }),
  search: { name: '搜索', id: 'search' },
} as const;

/** Names of the categories that a project can do without, as the toolbox shows them. */
export const get_extension_category_names = () =>
  category_entries.flatMap(([, { shown_by, message }]) => (shown_by === undefined ? [] : (Plyk.Msg[message] ?? [])));

/** In the order in which documents list them. */
const saved_order: ToolboxCategoryKey[] = [
  'events',
  'control',
  'actions',
  'appearance',
  'sound',
  'pen',
  'sensing',
  'operators',
  'variable',
  'list',
  'procedure',
  'mobile_control',
  'physics',
  'physics2',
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

const names: Partial<Record<ToolboxCategoryKey, string>> = Object.fromEntries(
  category_entries.flatMap(([key, { saved_as }]) => (saved_as ? [[key, saved_as]] : [])),
);

/** The order of the categories as a saved project carries it. */
export const get_toolbox_order = () => saved_order.map((key) => names[key] ?? key);
