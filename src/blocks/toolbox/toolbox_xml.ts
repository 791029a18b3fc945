/** The toolbox as the engine takes it: the categories of the moment with their blocks, for a sprite or a scene. */

import { is_desktop_offline_mode } from '#app/desktop/desktop_bridge.ts';
import { get_intl } from '#app/i18n/intl.ts';
import { app_store } from '#app/store/app_store.ts';
import { escape_xml } from '#app/utils/texts.ts';
import { get_block_xml_map } from '#blocks/definitions/block_xml.ts';
import { open_document } from '#document/open_document.ts';
import { Plyk } from '#plyk';
import { categories, list_categories } from './categories.ts';
import {
  get_scene_toolbox_categories,
  get_sprite_toolbox_categories,
  SEPARATOR,
  type ToolboxCategory,
} from './category_tables.ts';
import { label_rows_xml } from './flyout_items.ts';
import { get_hidden_blocks, is_hidden_category, is_hiding } from './hidden_toolbox_lists.ts';
import { get_toolbox_manager } from './toolbox_manager.ts';

/** Whose scripts the toolbox is for. */
export type ToolboxScope = 'sprite' | 'scene';

/** Whether a category is shown grey, with a word why. */
export const is_disabled_category = (key: string, scope: ToolboxScope) =>
  scope === 'scene' && categories.entries.get(key)?.not_in_scenes === true;

function shown_categories(scope: ToolboxScope): ToolboxCategory[] {
  const table = scope === 'sprite' ? get_sprite_toolbox_categories() : get_scene_toolbox_categories();
  const manager = get_toolbox_manager();
  const is_offline = is_desktop_offline_mode();
  return list_categories()
    .filter(
      ([key, category]) =>
        manager.is_shown(category) && !is_hidden_category(key) && !(category.online_only && is_offline),
    )
    .flatMap(([key]) => table[key] ?? []);
}

/** With these a script begins when a scene does. */
const SCENE_BLOCKS = ['on_running_group_activated', 'switch_to_screen', 'set_scene_transition'];

/** Only the first scene starts with the project; in the others the scene blocks come first. */
function order_event_blocks(types: string[]): string[] {
  const is_first = open_document().theatre.scenes_order[0] === app_store.get_state().theatre_state.current_scene;
  if (is_first) return types;
  const first = SCENE_BLOCKS.filter((type) => types.includes(type));
  const others = types.filter((type) => type !== 'start_on_click' && !first.includes(type));
  return [...first, SEPARATOR, ...others];
}

/** Gaps stand between blocks only, however many blocks of a group are hidden. */
const tidy_gaps = (types: string[]) =>
  types.filter((type, index) => type !== SEPARATOR || (index > 0 && types[index - 1] !== SEPARATOR));

function list_shown_blocks({ id, blocks }: ToolboxCategory): string[] {
  const hidden = is_hiding() ? get_hidden_blocks() : [];
  const shown = blocks.filter((type) => !hidden.includes(type));
  const types = tidy_gaps(id === 'events' ? order_event_blocks(shown) : shown);
  return types.at(-1) === SEPARATOR ? types.slice(0, -1) : types;
}

const TIP_CLASSES = 'tree_item_disabled_tips th1-svg-text-inside-0 th1-svg-text-inside-s2';

const icon_html = (icon: string, colour: string) =>
  `<svg class="icon" aria-hidden="true" fill="${colour}"><use xlink:href="#${icon}"></use></svg>`;

function category_xml(category: ToolboxCategory, scope: ToolboxScope, block_xml: Map<string, string>): string {
  const { id, custom = '', category_name, color, icon } = category;
  const attributes = { name: id, custom, text: category_name, icon_html: icon_html(icon, color) };
  const content = is_disabled_category(id, scope)
    ? label_rows_xml(get_intl().formatMessage({ id: 'blockly/toolbox/disabled_tips' }), TIP_CLASSES)
    : list_shown_blocks(category)
        .map((type) => (type === SEPARATOR ? '<sep gap="50"/>' : (block_xml.get(type) ?? '')))
        .join('');
  const written = Object.entries(attributes).map(([name, text]) => ` ${name}="${escape_xml(text)}"`);
  return `<category${written.join('')}>${content}</category>`;
}

const last_read = new Map<ToolboxScope, { text: string; toolbox: Element }>();

/** From one actor to the next it mostly stays the same, and copying is quicker than reading. */
function read_toolbox(text: string, scope: ToolboxScope): Element {
  const known = last_read.get(scope);
  const toolbox = known?.text === text ? known.toolbox : Plyk.xml.text_to_dom(text);
  last_read.set(scope, { text, toolbox });
  return toolbox.cloneNode(true) as Element;
}

/** A new toolbox for the scripts of a sprite or scene. */
export function build_toolbox_xml(scope: ToolboxScope): Element {
  const block_xml = get_block_xml_map();
  const categories = shown_categories(scope).map((category) => category_xml(category, scope, block_xml));
  return read_toolbox(`<xml id="toolbox">${categories.join('')}</xml>`, scope);
}
