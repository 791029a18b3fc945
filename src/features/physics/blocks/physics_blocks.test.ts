// @vitest-environment page
import { expect, test } from 'vitest';
import { block_definitions } from '#blocks/definitions/block_definitions.ts';
import { get_block_xml_map } from '#blocks/definitions/block_xml.ts';
import { set_block_data_provider } from '#blocks/definitions/building/provider_slot.ts';
import { set_up_blocks, small_project, speak } from '#blocks/definitions/testing/small_project.ts';
import { en_US } from '#locales/en_US.ts';
import { fr_FR } from '#locales/fr_FR.ts';
import { zh_CN } from '#locales/zh_CN.ts';
import { zh_TW } from '#locales/zh_TW.ts';
import { Plyk, Workspace } from '#plyk';
import { physics_categories } from '../physics_categories.ts';
import { physics_blocks } from './physics_blocks.ts';
import { physics2_blocks } from './physics2_blocks.ts';

block_definitions.add({ ...physics_blocks, ...physics2_blocks });
set_up_blocks();

const take = (type: string) =>
  Plyk.xml.dom_to_block(Plyk.xml.text_to_dom(get_block_xml_map().get(type) ?? ''), new Workspace());

test.each([
  ['en', en_US],
  ['fr', fr_FR],
  ['zh', zh_CN],
  ['tw', zh_TW],
])('every physics block has its texts in %s', (code, pack) => {
  speak(pack, code);
  const listed = Object.values(physics_categories).flatMap(({ blocks }) => blocks.flat());
  for (const type of new Set([...listed, ...Object.keys(physics_blocks)])) {
    const texts = take(type).inputList.flatMap(({ fieldRow }) => fieldRow.map((field) => field.get_text()));
    expect(texts.join(' '), type).not.toMatch(/%|[A-Z]{2,}_[A-Z]/);
  }
});

test('in a scene without actors, "forbid bump" starts on the edge', () => {
  const get_actors_current_scene = () => small_project.get_actors_current_scene().slice(0, 1);
  set_block_data_provider({ ...small_project, get_actors_current_scene });
  expect(take('physics2_forbid_bump_with').get_field_value('sprite')).toBe('__edge');
});
