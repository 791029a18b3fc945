// @vitest-environment page
import { expect, test } from 'vitest';
import { block_definitions } from '#blocks/definitions/block_definitions.ts';
import { set_up_blocks, speak } from '#blocks/definitions/testing/small_project.ts';
import { en_US } from '#locales/en_US.ts';
import { type BlockRecord, ChangedBlocks, Plyk, Workspace, with_entries } from '#plyk';
import { lab_blocks, mutation_xml } from '../blocks/lab_blocks.ts';
import { follow_model, follow_models_on_undo, receive_model_blocks } from './model_blocks.ts';
import { set_ai_lab } from './model_registry.ts';

const type = 'ai_lab_add_data';
const names = { id_: 'id', model_name: 'Pets', feature_name: 'size,age,legs', class_name: 'cat,dog,fish' };
const number = (value: number) =>
  `<shadow type="math_number" id="n${value}"><field name="NUM">${value}</field></shadow>`;
const XML = `<xml><block type="${type}" id="add">${mutation_xml(type, names)}
  <field name="MODEL">Pets</field><field name="CLASS">dog</field>
  <value name="LAYER0">${number(7)}</value>
  <value name="LAYER1">${number(8)}<block type="random" id="random"/></value>
  <value name="LAYER2">${number(9)}</value></block></xml>`;

test.each([
  ['renamed', 'size,years,legs', 'cat,hound,fish', ['7', 'random', '9'], 'hound'],
  ['moved', 'age,size,legs', 'dog,cat,fish', ['random', '7', '9'], 'dog'],
  ['added', 'size,age,legs,ears', 'cat,dog,fish,bird', ['7', 'random', '9', '0'], 'dog'],
  ['deleted', 'size,legs', 'cat,fish', ['7', '9'], '?'],
])('a block follows features and classes that are %s', (_, feature_name, class_name, inputs, chosen) => {
  const scripts = Plyk.json.workspace_dom_to_json(Plyk.xml.text_to_dom(XML));
  const changed = new ChangedBlocks(scripts);
  const record = scripts.blocks.add as BlockRecord;
  follow_model(changed, { record, type, names }, { ...names, feature_name, class_name });

  const { blocks, connections } = with_entries(scripts, changed.entries);
  const held = Object.entries(connections.add ?? {}).map(([id, place]) => [
    place.type === 'input' && place.input_name,
    blocks[id]?.fields.NUM ?? id,
  ]);
  const expected = inputs.map((content, index) => [`LAYER${index}`, content]);
  expect(held.sort()).toEqual(expected);
  expect(Object.keys(blocks.add?.shadows ?? {}).sort()).toEqual(expected.map(([input]) => input));
  expect(blocks.add?.fields.CLASS).toBe(chosen);
  expect(blocks.random?.parent_id).toBe(inputs.includes('random') ? 'add' : null);
});

test.each([
  ['other', 'Pets', 'dog', true],
  ['id', 'Animals', 'hound', null],
])('a block that arrives where the model "%s" is belongs to %s', async (id, model, chosen, disabled) => {
  const model_state = { id, model_name: 'Animals', model_type: 1 };
  await set_ai_lab({
    [id]: { model_state: { ...model_state, features: ['size'], classifications: ['cat', 'hound'] } },
  });
  const scripts = Plyk.json.workspace_dom_to_json(Plyk.xml.text_to_dom(XML.replace('cat,dog,fish', 'cat,dog')));
  const { add, random } = receive_model_blocks(scripts).blocks;
  expect(add).toMatchObject({ fields: { MODEL: model, CLASS: chosen }, disabled });
  expect(random?.disabled).toBe(null);
});

test('a deleted block comes back with the names that its model has by now', async () => {
  block_definitions.add(lab_blocks);
  set_up_blocks();
  speak(en_US, 'en');
  const workspace = new Workspace();
  follow_models_on_undo(workspace);
  const read_block = () => {
    const { fields, disabled } = workspace.data.blocks.add ?? {};
    return [fields?.MODEL, fields?.CLASS, disabled, workspace.get_block_by_id('random')?.parent_block?.id];
  };
  const model_state = { id: 'id', model_name: 'Animals', model_type: 1, classifications: ['cat', 'hound', 'fish'] };
  await set_ai_lab({ id: { model_state: { ...model_state, features: ['age', 'size'] } } });
  Plyk.xml.dom_to_block(Plyk.xml.text_to_dom(XML).firstElementChild as Element, workspace).dispose();

  workspace.undo();
  expect(read_block()).toEqual(['Animals', 'hound', null, 'add']);
  workspace.undo(true);
  await set_ai_lab({});
  workspace.undo();
  expect(read_block()).toEqual(['Animals', 'hound', true, 'add']);
});
