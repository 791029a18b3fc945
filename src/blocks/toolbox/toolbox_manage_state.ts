/** What the dialog offers in which a teacher chooses the blocks of the class, and what is chosen there. */
import { get_intl } from '#app/i18n/intl.ts';
import { escape_xml } from '#app/utils/texts.ts';
import { get_block_xml_map } from '#blocks/definitions/block_xml.ts';
import { type Category, category_entries, type ToolboxCategoryKey } from './categories.ts';
import { get_sprite_toolbox_categories, list_blocks, SEPARATOR } from './category_tables.ts';

/** They stand inside other blocks: the dialog takes no pictures of them. */
export const flyout_only_shadow_types = [
  'logic_empty',
  'broadcast_input',
  'get_current_scene',
  'math_number',
  'controller_shadow',
  'text',
  'get_current_costume',
  'get_audios',
  'get_whole_audios',
  'get_sensing_current_scene',
  'get_any_midis',
  'get_notes',
  'get_midis',
  'get_whole_midis',
];

/** Blocks whose categories are filled from the project: their examples, and the categories. */
const built_blocks: Record<string, { category: ToolboxCategoryKey; mutation?: () => Record<string, string> }> = {
  procedures_2_defnoreturn: { category: 'procedure' },
  procedures_2_return_value: { category: 'procedure' },
  ai_lab_predict_classification: { category: 'ai_lab', mutation: () => model('feature_name') },
  ai_lab_predict_confidence: { category: 'ai_lab', mutation: () => model('feature_name') },
  ai_lab_classify: { category: 'ai_lab', mutation: () => model('class_name') },
  ai_lab_add_data: { category: 'ai_lab', mutation: () => model('class_name', 'feature_name') },
};

function model(...names: string[]) {
  const parts = [...names, 'model_name'].map((name) => [
    name,
    get_intl().formatMessage({ id: `ai_lab/default_${name}` }),
  ]);
  return { id: '1', ...Object.fromEntries(parts) };
}

/** They are switched on and off with their category only. */
export const types_with_built_xml = () => Object.keys(built_blocks);

/** An example of such a block; empty for every other type. */
export function built_block_xml(type: string): string {
  const block = built_blocks[type];
  if (!block) return '';
  const attributes = Object.entries(block.mutation?.() ?? {}).map(([name, text]) => ` ${name}="${escape_xml(text)}"`);
  return attributes.length > 0
    ? `<block type="${type}"><mutation${attributes.join('')}/></block>`
    : `<block type="${type}"/>`;
}

// Boards come with their device.
const is_manageable = ([, { is_retired, is_board }]: [string, Category]) => !is_retired && !is_board;

/** Key, name and icon of every category that can be hidden. */
export function get_manageable_categories(): [key: ToolboxCategoryKey, name: string, icon: string][] {
  const table = get_sprite_toolbox_categories();
  return category_entries
    .filter(is_manageable)
    .map(([key, { icon }]): [ToolboxCategoryKey, string, string] => [key, table[key].category_name, icon]);
}

/** The blocks that can be hidden, those included that need the maker's services. */
export const get_category_block_whitelist = (): Record<string, string[]> =>
  Object.fromEntries(
    category_entries.filter(is_manageable).map(([key, { blocks }]) => {
      const built = types_with_built_xml().filter((type) => built_blocks[type]?.category === key);
      return [key, [...list_blocks(blocks, true).filter((type) => type !== SEPARATOR), ...built]];
    }),
  );

/** Category key -> shown; category key -> block type -> shown. */
type CategoryChoice = Record<string, boolean>;
type BlockChoice = Record<string, Record<string, boolean>>;

const choose = (keys: string[], hidden: string[] = []) =>
  Object.fromEntries(keys.map((key) => [key, !hidden.includes(key)]));

let category_choice: CategoryChoice;
let block_choice: BlockChoice;

export const get_current_category_whitelist = () => category_choice;
export const get_current_block_whitelist = () => block_choice;

export function set_current_category_whitelist(choice: CategoryChoice) {
  category_choice = structuredClone(choice);
}

export function set_current_block_whitelist(choice: BlockChoice) {
  block_choice = structuredClone(choice);
}

/** Takes over what a loaded project hides. A hidden category hides its blocks. */
export function restore_manage_state(hidden_categories: string[], hidden_blocks: string[]) {
  const blocks = get_category_block_whitelist();
  category_choice = choose(Object.keys(blocks), hidden_categories);
  block_choice = Object.fromEntries(
    Object.entries(blocks).map(([key, types]) => [
      key,
      choose(types, hidden_categories.includes(key) ? types : hidden_blocks),
    ]),
  );
}

export const reset_manage_state = () => restore_manage_state([], []);
reset_manage_state();

const SHEET_LEFT = 30;
const SHEET_TOP = 20;

/** All those blocks in one column, as XML. */
export function blocks_svg_sheet(types: string[]): string {
  const default_xml = get_block_xml_map();
  let y = SHEET_TOP;
  return types
    .map((type) => {
      const xml = default_xml.get(type) ?? built_block_xml(type);
      const placed = xml.replace('<block ', `<block x="${SHEET_LEFT}" y="${y}" `);
      y += type === 'warp' ? 110 : xml ? 50 : 0;
      return placed;
    })
    .join('');
}
