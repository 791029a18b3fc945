// @vitest-environment page
import { beforeAll, expect, test } from 'vitest';
import { set_block_data_provider } from '#blocks/definitions/building/provider_slot.ts';
import { set_up_blocks, small_project } from '#blocks/definitions/testing/small_project.ts';
import { ai_converters } from '#features/ai/ai_converters.ts';
import { cloud_converters } from '#features/cloud_variables/cloud_converters.ts';
import { fenn_converters } from '#features/fenn/fenn_converters.ts';
import { physics_converters } from '#features/physics/physics_converters.ts';
import { FieldLabelSerializable, Plyk } from '#plyk';
import { register_converters } from './converter_table.ts';
import { create_generator_pair } from './generator_pair.ts';
import { block, workspace_of } from './testing/scripts.ts';

const { js_generator, py_generator } = create_generator_pair();
for (const table of [ai_converters, cloud_converters, fenn_converters, physics_converters]) {
  for (const generator of [js_generator, py_generator]) register_converters(generator, table);
}

beforeAll(() => {
  set_up_blocks();
  set_block_data_provider({
    ...small_project,
    get_models_dropdown: () => [['M', 'model']],
    get_variables_name_by_id: (id) => (id === 'list' ? 'scores' : ''),
  });
});

type Case = {
  fields?: Record<string, string>;
  inputs?: Record<string, string>;
  mutation?: string;
  is_value?: boolean;
};

/** The extensions' own blocks load with them: this one has just the fields and inputs of the case. */
function stand_in(type: string, { fields = {}, inputs = {}, mutation, is_value = false }: Case) {
  Plyk.Blocks[type] = {
    init() {
      for (const name in fields) this.append_dummy_input().append_field(new FieldLabelSerializable(), name);
      for (const name in inputs) this.append_value_input(name);
      if (is_value) this.set_output(true);
    },
    mutationToDom: () => (mutation ? Plyk.xml.text_to_dom(mutation) : null),
  };
  const numbers = Object.entries(inputs).filter(([, NUM]) => NUM);
  const values = numbers.map(([name, NUM]) => [name, block('controller_shadow', { fields: { NUM } })]);
  return workspace_of(block(type, { fields, ...Object.fromEntries(values) }));
}

// A type, what its block holds, its Python, and its JavaScript where that differs.
test.each<[string, Case, string, string?]>([
  ['set_gravity', { inputs: { value: '', dir: '-90' } }, 'Velmora.set_gravity(10, (-90))\n', "set_gravity('', -90);\n"],
  ['allow_rotate', { fields: { allow: '0' } }, 'Velmora.allow_rotate(False)\n', 'allow_rotate(false);\n'],
  [
    'get_physics_property',
    { fields: { sprite: '__self', attribute: 'mass' }, is_value: true },
    "Velmora.get_physics_property('Self', 'mass')\n",
    "get_physics_property('Self', 'mass');\n",
  ],
  [
    'cloud_lists_insert_value',
    { fields: { VAR: 'list' }, inputs: { INDEX: '3', VALUE: '0' } },
    'scores.insert(2, 0)\n',
    'scores.splice(2, 0, 0);\n',
  ],
  ['cloud_lists_delete', { fields: { VAR: 'gone' }, inputs: { INDEX: '1' } }, 'del CloudList\n', '[].splice(0, 1);\n'],
  ['cloud_variables_set', { fields: { VAR: '?' } }, '? = 0;\n'],
  ['set_layer', { fields: { name: 'model' }, inputs: { NUMBER0: '4', NUMBER1: '3' } }, "Velmora.set_layer('M', 4,3)\n"],
  ['ml_predict', { fields: { name: 'gone' }, inputs: { NUMBER0: '' } }, "Velmora.predict('')\n"],
  [
    'ai_lab_add_data',
    {
      mutation: '<mutation model_name="M" feature_name="a,b,c"/>',
      fields: { CLASS: 'cat' },
      inputs: { LAYER0: '1', LAYER1: '', LAYER2: '3' },
    },
    "Tavlon.ai_lab_add_data('M', {\n'a' : 1,\n'c' : 3},\n'cat');\n",
  ],
  [
    'auto_player_init_new_model',
    { fields: { model_name: 'model' }, inputs: { input: '', output: '', LAYER0: '4' } },
    "Velmora.init_new_model('M', , , 4)\n",
  ],
  [
    'fenn_block_set',
    { fields: { NAME: 'area' }, inputs: { VAR0: '2', VAR1: '' } },
    'Velmora.fenn_block_set(area, 2, )\n',
  ],
])('%s is written in both languages', (type, content, python, javascript = python) => {
  const workspace = stand_in(type, content);
  expect(py_generator.workspace_to_code(workspace)).toBe(python);
  expect(js_generator.workspace_to_code(workspace)).toBe(javascript);
});
