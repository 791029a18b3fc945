// @vitest-environment page
import { beforeAll, expect, test } from 'vitest';
import { block_definitions } from '#blocks/definitions/block_definitions.ts';
import { get_block_xml_map } from '#blocks/definitions/block_xml.ts';
import { set_block_data_provider } from '#blocks/definitions/building/provider_slot.ts';
import { set_up_blocks, small_project, speak } from '#blocks/definitions/testing/small_project.ts';
import { create_code_writer } from '#features/code_view/code_writer.ts';
import { en_US } from '#locales/en_US.ts';
import { Plyk, Workspace } from '#plyk';
import { ai_converters } from '../ai_converters.ts';
import { auto_player_blocks } from './auto_player_blocks.ts';
import { classifier_blocks } from './classifier_blocks.ts';
import { LAB_BLOCK_TYPES, lab_blocks, mutation_xml } from './lab_blocks.ts';

const write_code = create_code_writer([ai_converters]);
/**
 * The quote and the angle bracket in the model name would break the mutation's XML if they were
 * not escaped. The commas yield two features and two classes.
 */
const names = { id_: 'id', model_name: 'a"<b', feature_name: 'size,age', class_name: 'cat,dog' };

beforeAll(() => {
  set_up_blocks();
  speak(en_US, 'en');
  set_block_data_provider({
    ...small_project,
    // Two models make the preselection visible: the expected code has 'New' where a menu starts on
    // its last option and 'Old' where it starts on the first.
    get_models_dropdown: () => [
      ['Old', 'old'],
      ['New', 'new'],
    ],
  });
  block_definitions.add({ ...lab_blocks, ...auto_player_blocks, ...classifier_blocks });
});

/** A block from the toolbox with one item added, after it has been saved and opened again. */
function reopened(type: string) {
  // The lookup also narrows the string to a LabBlockType, which mutation_xml requires. Lab blocks
  // are written out here because they have no parts without a mutation; the other types take their
  // toolbox XML.
  const lab_type = LAB_BLOCK_TYPES.find((one) => one === type);
  const xml = lab_type
    ? `<block type="${type}">${mutation_xml(lab_type, names)}</block>`
    : get_block_xml_map().get(type);
  // The second workspace receives nothing but the saved JSON, so an input that was not saved
  // cannot show up in the result.
  const [workspace, opened] = [new Workspace(), new Workspace()];
  const block = Plyk.xml.dom_to_block(Plyk.xml.text_to_dom(xml ?? ''), workspace);
  // Lab blocks define no addMutation and stay as they are. The others gain one item, which is why
  // set_feature, starting with two, is expected to show three zeros.
  workspace.change(() => block.addMutation?.());
  // The clone keeps the opened workspace from sharing objects with the saved state.
  Plyk.json.json_to_workspace(structuredClone(Plyk.json.workspace_to_json(workspace)), opened);
  return opened;
}

test.each([
  ['ai_lab_predict_confidence', `ai_lab_predict_confidence('a"<b', {\n'size' : 0,\n'age' : 0})`],
  ['ai_lab_add_data', `ai_lab_add_data('a"<b', {\n'size' : 0,\n'age' : 0},\n'cat')`],
  ['auto_player_init_new_model', "init_new_model('New', 2, 2, 4, 4)"],
  ['auto_player_set_action', "set_action('No action', 'No action', 'No action')"],
  ['auto_player_set_feature', 'set_feature(0, 0, 0)'],
  ['set_layer', "set_layer('Old', 4,4,4)"],
])('%s keeps its inputs in a file, and the code view shows them', (type, code) => {
  expect(write_code(reopened(type), 'javascript')).toContain(code);
});
