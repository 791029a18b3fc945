// @vitest-environment page
import { beforeAll, expect, test } from 'vitest';
import { en_US } from '#locales/en_US.ts';
import { type Block, FieldDropdown, list_choices, Plyk, Workspace } from '#plyk';
import { get_block_xml_map } from './block_xml.ts';
import { set_up_blocks, speak } from './testing/small_project.ts';

beforeAll(() => {
  set_up_blocks();
  speak(en_US, 'en');
});

/** The inputs with their texts and what stands in them. */
const read_shape = (block: Block | null | undefined): unknown =>
  block?.inputList.map(({ name, fieldRow, connection }) => {
    const child = connection?.targetBlock();
    return [name, fieldRow.map((field) => field.get_text()), child?.id, read_shape(child)];
  });

/** All that a child can choose or press on the block, one after the other. */
function list_changes(block: Block): ((live: Block) => void)[] {
  const menus = block.inputList.flatMap(({ fieldRow }) => fieldRow).filter((field) => field instanceof FieldDropdown);
  const choices = menus.flatMap((menu) =>
    list_choices([...menu.get_options(), ...menu.get_advanced_options()]).map(
      ({ value }) =>
        (live: Block) =>
          live.set_field_value(menu.name ?? '', value),
    ),
  );
  return [
    ...choices,
    (live) => live.addMutation?.(),
    (live) => live.removeMutation?.(),
    (live) => live.set_collapsed(true),
  ];
}

test('every block keeps its shape, and all in it, in files, when undone and when done again', () => {
  for (const [type, xml] of get_block_xml_map()) {
    const workspace = new Workspace();
    const { id } = Plyk.xml.dom_to_block(Plyk.xml.text_to_dom(xml), workspace);
    const live = () => workspace.get_block_by_id(id) ?? expect.fail(`${type} is gone`);
    workspace.clear_undo();
    const shapes = [read_shape(live())];
    for (const change of list_changes(live())) {
      workspace.change(() => change(live()));
      const opened = new Workspace();
      Plyk.json.json_to_workspace(structuredClone(Plyk.json.workspace_to_json(workspace)), opened);
      expect(read_shape(opened.get_block_by_id(id)), type).toEqual(read_shape(live()));
      if (workspace.get_undo_stack().length === shapes.length) shapes.push(read_shape(live()));
    }
    const last = shapes.length - 1;
    for (let step = last; step > 0; step -= 1) {
      workspace.undo();
      expect(read_shape(live()), type).toEqual(shapes[step - 1]);
    }
    for (let step = 1; step <= last; step += 1) workspace.undo(true);
    expect(read_shape(live()), type).toEqual(shapes[last]);
  }
});
