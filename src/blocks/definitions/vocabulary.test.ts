// @vitest-environment page
import { beforeAll, describe, expect, test } from 'vitest';
import { basic_categories } from '#blocks/toolbox/basic_categories.ts';
import { list_blocks } from '#blocks/toolbox/category_tables.ts';
import { en_US } from '#locales/en_US.ts';
import { fr_FR } from '#locales/fr_FR.ts';
import { zh_CN } from '#locales/zh_CN.ts';
import { zh_TW } from '#locales/zh_TW.ts';
import { FieldDropdown, list_choices, Plyk, Workspace } from '#plyk';
import { block_definitions } from './block_definitions.ts';
import { get_block_xml_map } from './block_xml.ts';
import { set_up_blocks, speak } from './testing/small_project.ts';

const languages = [
  ['zh', zh_CN],
  ['tw', zh_TW],
  ['en', en_US],
  ['fr', fr_FR],
] as const;

/** Their old messages name fewer slots than they have menus. */
const without_slot = ['set_costume_by_id', 'self_change_size'];

/** A key that has no text shows itself. */
const unnamed = /%\{BKY_|undefined|\b[A-Z]{2,}_[A-Z_]+\b/;

beforeAll(set_up_blocks);

describe.each(languages)('in %s', (code, pack) => {
  beforeAll(() => speak(pack, code));

  test('each message places each argument once', () => {
    for (const [type, { message0 = '', args0 = [] }] of block_definitions.entries) {
      const text = message0.replace(/%\{BKY_(\w+)\}/g, (_, key: string) => Plyk.Msg[key] ?? `no text ${key}`);
      const slots = Array.from(text.matchAll(/%(\d+)/g), ([, slot]) => Number(slot)).sort((a, b) => a - b);
      expect(text, type).not.toMatch(/no text/);
      if (!without_slot.includes(type)) expect(slots, `${type}: ${text}`).toEqual(args0.map((_, index) => index + 1));
    }
  });

  test('each block comes out of the toolbox with texts on it and in its menus', () => {
    const workspace = new Workspace();
    for (const [type, xml] of get_block_xml_map()) {
      const block = Plyk.xml.dom_to_block(Plyk.xml.text_to_dom(xml), workspace);
      const fields = block.get_descendants().flatMap(({ inputList }) => inputList.flatMap(({ fieldRow }) => fieldRow));
      const options = fields.flatMap((field) =>
        field instanceof FieldDropdown ? [...field.get_options(), ...field.get_advanced_options()] : [],
      );
      const texts = [...fields.map((field) => field.get_text()), ...list_choices(options).map(({ text }) => text)];
      expect(texts.join('\n'), type).not.toMatch(unnamed);
      block.dispose();
    }
  });
});

test('each block of the toolbox is there', () => {
  const xml = get_block_xml_map();
  const missing = Object.values(basic_categories)
    .flatMap((category) => list_blocks(category, true))
    .filter((type) => type !== '-----' && !xml.has(type));
  expect(missing).toEqual([]);
});
