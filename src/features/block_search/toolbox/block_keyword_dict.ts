import { in_slices } from '#app/utils/in_slices.ts';
import { type Block, FieldDropdown, Plyk, read_choice, Workspace } from '#plyk';
import type { BlockKeywords, ToolboxSearchHit } from './match_blocks.ts';

/** Some blocks say other things in the toolbox than in a script. */
class ScratchWorkspace extends Workspace {
  override readonly is_flyout = true;
}

const fields_of = (block: Block) => block.inputList.flatMap(({ fieldRow }) => fieldRow);

/** Entries in sub-menus are left out. */
const menus_of = (block: Block, place: { shadow_input_name?: string } = {}) =>
  fields_of(block)
    .filter((field) => field instanceof FieldDropdown)
    .map((menu) => ({
      ...place,
      field_name: menu.name ?? '',
      options: [...menu.get_options(), ...menu.get_advanced_options()]
        .flatMap((option) => read_choice(option) ?? [])
        .map(({ text, value }): [string, string] => [text, value]),
    }));

function read_keywords(block: Block): BlockKeywords {
  const inner_menus = block.inputList.flatMap(({ name, connection }) => {
    const inside = connection?.targetBlock();
    return inside ? menus_of(inside, { shadow_input_name: name }) : [];
  });
  return { static_kw: block.to_string().replace(/\s/g, ''), dynamic_kws: [...menus_of(block), ...inner_menus] };
}

/** Reads the words of toolbox blocks. Each is built once, undrawn, and read again whenever the project may differ. */
export class BlockKeywordDict {
  private readonly workspace = new ScratchWorkspace();
  private readonly built = new Map<string, Block>();

  /** One entry for each XML text; nothing when interrupted. */
  async read(xml_texts: string[], signal: AbortSignal): Promise<BlockKeywords[] | undefined> {
    const entries: BlockKeywords[] = [];
    const read_one = (xml: string) => {
      const block = this.built.get(xml) ?? this.build(xml);
      this.built.set(xml, block);
      entries.push(read_keywords(block));
    };
    return (await in_slices(xml_texts, read_one, signal)) ? entries : undefined;
  }

  /** The block's element, with the options that matched chosen in its menus. */
  with_options(xml: string, field_data: ToolboxSearchHit['field_data']): Element {
    if (field_data.length === 0) return Plyk.xml.text_to_dom(xml);
    const block = this.build(xml);
    // The block has to hear of it: a number beside the menu follows the choice.
    for (const { field_name, field_value, shadow_input_name } of field_data) {
      const holder = shadow_input_name ? block.get_input_target_block(shadow_input_name) : block;
      holder?.set_field_value(field_name, field_value);
    }
    const element = Plyk.xml.block_to_dom(block);
    Plyk.events.without(() => block.dispose());
    return element;
  }

  dispose() {
    this.workspace.dispose();
  }

  private build(xml: string) {
    Plyk.events.disable();
    try {
      return Plyk.xml.dom_to_block(Plyk.xml.text_to_dom(xml), this.workspace);
    } finally {
      Plyk.events.enable();
    }
  }
}
