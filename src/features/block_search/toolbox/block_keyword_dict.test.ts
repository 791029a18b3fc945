// @vitest-environment page
import { expect, test } from 'vitest';
import { get_block_xml_map } from '#blocks/definitions/block_xml.ts';
import { set_up_blocks } from '#blocks/definitions/testing/small_project.ts';
import { BlockKeywordDict } from './block_keyword_dict.ts';

test('the number on a block that was found by an option has the range of that option', () => {
  set_up_blocks();
  const dict = new BlockKeywordDict();
  const found = dict.with_options(get_block_xml_map().get('set_volume_or_rate_2') ?? '', [
    { field_name: 'audio_key', field_value: 'rate' },
  ]);
  expect(found.querySelector('[name=audio_key]')?.textContent).toBe('rate');
  expect(found.querySelector('[name=NUM]')?.getAttribute('constraints')).toMatch(/^5,400,/);
  dict.dispose();
});
