/** Which extension categories the project shows, and which block belongs to which category. */
import type { BlockShowState } from '#document/project_document.ts';
import { default_toolbox_show_state, get_toolbox_order, to_older_names } from '#document/templates/toolbox_defaults.ts';
import type { BlockDataJson } from '#plyk';
import { categories, list_categories } from './categories.ts';
import type { Category } from './category.ts';
import { list_own_blocks } from './toolbox_manage_whitelist.ts';

type Entities = Record<string, { block_data_json?: BlockDataJson }>;
type Flag = keyof BlockShowState;

const used_block_types = (entities: Entities) =>
  new Set(
    Object.values(entities).flatMap(({ block_data_json }) =>
      Object.values(block_data_json?.blocks ?? {}).map(({ type }) => type),
    ),
  );

class ToolboxManager {
  private readonly block_show_state = default_toolbox_show_state();
  private readonly category_block_dict: Record<string, string[]> = {};

  constructor() {
    categories.each((key, category) => {
      this.category_block_dict[key] = list_own_blocks(category);
      if (category.shown_by) this.block_show_state[category.shown_by] ??= false;
    });
  }

  /** The switches themselves: an import adds its own to them. */
  get_block_show_state = () => this.block_show_state;

  /** Documents carry switches that nothing here knows; they change nothing. */
  set_show_state(name: Flag, value: unknown) {
    if (name in this.block_show_state) Object.assign(this.block_show_state, { [name]: value });
  }

  /** Whether the toolbox has the category: always the basic ones, extensions with their switch. */
  is_shown = ({ shown_by, is_retired }: Category) => !is_retired && (!shown_by || this.block_show_state[shown_by]);

  /** Category key -> its block types, gaps included. */
  get_category_block_dict = () => this.category_block_dict;

  is_hardware_toolbox = (name: string) =>
    list_categories().some(([, { is_board, shown_by }]) => is_board && shown_by === name);

  /**
   * The switches with those of the extensions that these scripts use. A whole project ("tpx") brings its own switches;
   * what is added to one keeps the project's. Only one board can be connected.
   */
  get_toolbox_state_from_entity(
    entities: Entities,
    source: 'tpx' | 'tpxp',
    toolbox?: Partial<BlockShowState>,
  ): BlockShowState {
    const state = source === 'tpx' ? { ...default_toolbox_show_state(), ...toolbox } : { ...this.block_show_state };
    const has_board = list_categories().some(([, { is_board, shown_by }]) => is_board && shown_by && state[shown_by]);
    const used = used_block_types(entities);
    for (const [key, { shown_by, is_board }] of list_categories()) {
      if (!shown_by || (is_board && has_board)) continue;
      state[shown_by] ||= (this.category_block_dict[key] ?? []).some((type) => used.has(type));
    }
    return state;
  }

  /** The switch that shows a block's category; a basic category has none and gives its key. */
  get_extension_block_category_name(type: string): string {
    const [key, category] = list_categories().find(([name]) => this.category_block_dict[name]?.includes(type)) ?? [''];
    return category?.shown_by ?? key;
  }

  /** Their images stand large on the block. */
  get_blocks_with_type_icon = () =>
    list_categories().flatMap(([key, { has_large_images }]) =>
      has_large_images ? (this.category_block_dict[key] ?? []) : [],
    );

  /** The order of the categories, as projects carry it, and as older programs read it. */
  get_toolbox_order = get_toolbox_order;
  get_old_toolbox_order = () => to_older_names(get_toolbox_order());
}

let manager: ToolboxManager | undefined;

/** The one manager of the program. */
export function get_toolbox_manager(): ToolboxManager {
  manager ??= new ToolboxManager();
  return manager;
}
