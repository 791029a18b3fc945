import { is_desktop_offline_mode } from '#app/desktop/desktop_bridge.ts';
import { get_block_xml_map } from '#blocks/definitions/block_xml.ts';
import { workspace_panel } from '#blocks/engine/workspace/workspace_panel.ts';
import { list_categories } from '#blocks/toolbox/categories.ts';
import type { Category } from '#blocks/toolbox/category.ts';
import { list_blocks } from '#blocks/toolbox/category_tables.ts';
import { get_hidden_blocks, is_hidden_category, is_hiding } from '#blocks/toolbox/hidden_toolbox_lists.ts';
import { get_toolbox_manager } from '#blocks/toolbox/toolbox_manager.ts';
import { Plyk } from '#plyk';

/** `is_switched_off`: the project does not have the block's extension yet. */
export type SearchableBlock = { xml: string; is_switched_off: boolean };

function is_searched([key, category]: [string, Category]) {
  const excuses = [
    category.not_searched,
    category.is_board && !get_toolbox_manager().is_shown(category),
    category.not_in_scenes && workspace_panel.get_current_scope() === 'scene',
    category.online_only && is_desktop_offline_mode(),
    is_hidden_category(key),
  ];
  return !excuses.some(Boolean);
}

/** Functions and models are the project's own: their categories make the blocks whenever they open. */
function made_blocks({ flyout = '' }: Category) {
  const contents = Plyk.mainWorkspace?.flyout_parts.categories.get(flyout)?.() ?? [];
  return contents.filter(({ tagName }) => tagName.toLowerCase() === 'block').map(Plyk.xml.dom_to_text);
}

/** In the order of the toolbox; then the blocks of the extensions that are switched off. */
export function list_searchable_blocks(): SearchableBlock[] {
  const default_xml = get_block_xml_map();
  const hidden = is_hiding() ? get_hidden_blocks() : [];
  const is_scene = workspace_panel.get_current_scope() === 'scene';
  return list_categories()
    .filter(is_searched)
    .flatMap(([, category]) => {
      const { blocks: all, scene_blocks = all } = category;
      const offered = { ...category, blocks: is_scene ? scene_blocks : all };
      const types = list_blocks(offered).filter((type) => !hidden.includes(type));
      const blocks =
        category.blocks.length > 0 ? types.flatMap((type) => default_xml.get(type) ?? []) : made_blocks(category);
      return blocks.map((xml) => ({ xml, is_switched_off: !get_toolbox_manager().is_shown(category) }));
    })
    .sort((a, b) => Number(a.is_switched_off) - Number(b.is_switched_off));
}
