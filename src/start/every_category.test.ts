// @vitest-environment happy-dom
import { beforeAll, expect, test, vi } from 'vitest';
import { type ClientConfig, load_client_config } from '#app/config/client_config.ts';
import { get_block_xml_map } from '#blocks/definitions/block_xml.ts';
import { set_up_blocks, speak } from '#blocks/definitions/testing/small_project.ts';
import { LatticeField } from '#blocks/engine/fields/lattice/lattice_field.ts';
import { added_converters } from '#blocks/generators/added_converters.ts';
import { category_entries } from '#blocks/toolbox/categories.ts';
import { get_sprite_toolbox_categories, SEPARATOR } from '#blocks/toolbox/category_tables.ts';
import { extensions, init_extension_module } from '#document/extensions/extension_loader.ts';
import { create_generators } from '#features/code_view/code_writer.ts';
import { en_US } from '#locales/en_US.ts';
import { Plyk, Workspace } from '#plyk';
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
}, 180_000);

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

test.each(category_entries.map(([key]) => key))('each block of %s has a definition, a function and code', (key) => {
  const entries = get_sprite_toolbox_categories()[key].blocks.filter((entry) => entry !== SEPARATOR);
  expect(entries.flatMap(lacks_of)).toEqual([]);
});
