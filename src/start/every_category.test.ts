// @vitest-environment page
import { beforeAll, expect, test, vi } from 'vitest';
import { type ClientConfig, load_client_config } from '#app/config/client_config.ts';
import { get_block_xml_map } from '#blocks/definitions/block_xml.ts';
import { set_block_data_provider } from '#blocks/definitions/building/provider_slot.ts';
import { set_up_blocks, small_project, speak } from '#blocks/definitions/testing/small_project.ts';
import { LatticeField } from '#blocks/engine/fields/lattice/lattice_field.ts';
import { added_converters } from '#blocks/generators/added_converters.ts';
import { list_categories } from '#blocks/toolbox/categories.ts';
import { get_sprite_toolbox_categories, SEPARATOR } from '#blocks/toolbox/category_tables.ts';
import { extensions, init_extension_module } from '#document/extensions/extension_loader.ts';
import { get_entity_reference_fields_of, type ReferenceKind } from '#document/references/entity_reference_fields.ts';
import { get_toolbox_order } from '#document/templates/toolbox_defaults.ts';
import { create_generators } from '#features/code_view/code_writer.ts';
import { en_US } from '#locales/en_US.ts';
import { FieldDropdown, list_choices, Plyk, Workspace } from '#plyk';
import { open_theatre } from '#runtime/testing/theatre.ts';
import { get_vorn } from '#runtime/vorn_instance.ts';
import { is_built_in } from '#vorn/testing';
import config from '../../resources/client_config.json';
import { install_features } from './features.ts';

let generators: ReturnType<typeof create_generators>;

beforeAll(async () => {
  // The extensions' sounds and settings never arrive, and nothing here needs them.
  vi.stubGlobal('fetch', () => new Promise(() => {}));
  await load_client_config(config as unknown as ClientConfig);
  install_features();
  speak(en_US, 'en');
  set_up_blocks();
  Plyk.registry.register('field_lattice', LatticeField);
  open_theatre();
  // The phones' extension brings no blocks, only a connection.
  for (const name of extensions.entries.keys()) if (name !== 'mobile_control') await init_extension_module(name);
  generators = create_generators(await Promise.all([...added_converters.entries.values()].map((load) => load())));
});

/** Of a block from the toolbox, and of the shadows in it. */
function lacks_of(entry: string) {
  // Two of the Arduino's blocks have no entry in the flyout.
  const xml = get_block_xml_map().get(entry) ?? `<block type="${entry}"/>`;
  const workspace = new Workspace();
  Plyk.xml.dom_to_block(Plyk.xml.text_to_dom(xml), workspace);
  const registry = get_vorn().get_registry();
  return workspace.get_all_blocks().flatMap(({ type }) => {
    const has = {
      function: is_built_in(type) || registry.is_hat(type) || registry.find_function(type),
      Python: generators.py_generator.has_converter(type),
      JavaScript: generators.js_generator.has_converter(type),
    };
    return Object.entries(has).flatMap(([what, is_there]) => (is_there ? [] : `${type}: ${what}`));
  });
}

test('each block of every category has a definition, a function and code', () => {
  const entries = Object.values(get_sprite_toolbox_categories()).flatMap(({ blocks }) => blocks);
  expect(entries.filter((entry) => entry !== SEPARATOR).flatMap(lacks_of)).toEqual([]);
});

test('the extensions have their places in the toolbox, and in the lists for older programs', () => {
  const extensions = list_categories().flatMap(([key, { shown_by, is_retired }]) =>
    shown_by && !is_retired ? key : [],
  );
  const last =
    'cloud_variable cloud_list advanced ai_lab ai_game cognitive camera video fenn arduino weeemake microbit';
  expect(extensions.join(' ')).toContain(`mobile_control midimusic physics2 ${last}`);
  expect(get_toolbox_order().join(' ')).toContain(`procedure mobile_control physics physics2 ${last} ai midimusic`);
});

test('each menu that offers things of the project says of which kind they are', () => {
  const only = (id: string) => [{ type: 'basic' as const, text: id, value: id }];
  set_block_data_provider({
    ...small_project,
    get_models_dropdown: () => only('model'),
    get_procedures: () => only('procedure'),
    get_matrix_dropdown: () => only('matrix'),
    get_cv_dropdown: () => only('cloud_variable'),
    get_midi_dropdown: () => only('midimusic'),
    get_videos: () => [...only('?'), ...only('video')],
  });
  const kinds: Record<string, ReferenceKind> = {
    Anna: 'actor',
    friends: 'group',
    'scene 1': 'scene',
    sits: 'style',
    score: 'variable',
    ding: 'audio',
    Hi: 'broadcast',
  };
  const of_itself = ['model', 'procedure', 'matrix', 'cloud_variable', 'midimusic', 'video'] as const;
  for (const kind of of_itself) kinds[kind] = kind;
  const found = new Set<ReferenceKind>();
  const silent: string[] = [];
  for (const xml of get_block_xml_map().values()) {
    const workspace = new Workspace();
    Plyk.xml.dom_to_block(Plyk.xml.text_to_dom(xml), workspace);
    for (const { type, inputList } of workspace.get_all_blocks()) {
      for (const field of inputList.flatMap(({ fieldRow }) => fieldRow)) {
        if (!(field instanceof FieldDropdown)) continue;
        for (const { value } of list_choices([...field.get_options(), ...field.get_advanced_options()])) {
          const kind = kinds[value];
          if (!kind) continue;
          found.add(kind);
          if (!get_entity_reference_fields_of(kind)[type]?.includes(field.name ?? '')) silent.push(`${type} ${kind}`);
        }
      }
    }
  }
  expect(silent).toEqual([]);
  expect([...found].sort()).toEqual(Object.values(kinds).sort());
});

test('code names the things of the project as they are called, not by their ids', () => {
  const named = (id: string) => [{ type: 'basic' as const, text: 'Name', value: `${id}-id` }];
  set_block_data_provider({
    ...small_project,
    get_audio_dropdown: () => named('audio'),
    get_midi_dropdown: () => named('midimusic'),
    get_scenes: () => ({ scene_name_to_id: named('scene'), selected_index: 0 }),
    get_actors_current_scene: () => named('actor'),
    get_groups_current_scene: () => named('group'),
    get_styles_current_entity: () => ({ style_name_to_id: named('style'), selected_index: 0 }),
    get_videos: () => named('video'),
    get_variables: () => named('variable'),
    get_variables_dropdown: () => named('variable'),
    get_entity_variables_dropdown: () => named('variable'),
    get_models_dropdown: () => named('model'),
    get_matrix_dropdown: () => named('matrix'),
    get_cv_dropdown: () => named('cloud_variable'),
    get_variables_name_by_id: () => 'Name',
  });
  const kinds: ReferenceKind[] = ['actor', 'group', 'scene', 'style', 'variable', 'audio', 'midimusic', 'video'];
  kinds.push('model', 'matrix', 'cloud_variable');
  const told = new Set<string>();
  for (const xml of get_block_xml_map().values()) {
    const workspace = new Workspace();
    Plyk.xml.dom_to_block(Plyk.xml.text_to_dom(xml), workspace);
    const fields = workspace
      .get_all_blocks()
      .flatMap((block) =>
        kinds.flatMap((kind) =>
          (get_entity_reference_fields_of(kind)[block.type] ?? []).map((name) => ({ block, name, id: `${kind}-id` })),
        ),
      );
    for (const { block, name, id } of fields) {
      block.set_field_value(name, id);
      const { js_generator, py_generator } = generators;
      const code = js_generator.workspace_to_code(workspace) + py_generator.workspace_to_code(workspace);
      if (code.includes(id)) told.add(`${block.type} ${name}`);
    }
  }
  expect([...told]).toEqual([]);
});
