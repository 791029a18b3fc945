import { expect, test } from 'vitest';
import shipped from '../../../resources/offline/tpx4_demo/tpx4_demo.json';
import { open_page, speak_english } from '../../support/browser.ts';
import { button, editor_is_ready, save_to_local } from '../../support/editor.ts';
import { press_start } from '../../support/program.ts';

const samples = shipped.items.map(({ id, title }) => [JSON.parse(title).en, id]);

test.each(samples)('%s opens by its link with known blocks, starts, and is saved whole', async (title, id) => {
  await using opened = await open_page(`?code=${id}&pid=smpl4tav`, { prepare: speak_english });
  const { page, problems } = opened;
  await editor_is_ready(page);
  await press_start(page);
  await button(page, 'Stop').click();

  const saved = await save_to_local(page);
  const resources = [...Object.values(saved.theatre.styles), ...Object.values(saved.audio)];
  expect(saved.project_name).toBe(title);
  expect(resources.filter(({ url }) => !/^data:(image|audio)\//.test(url))).toEqual([]);
  // Unknown blocks and a failed compile are both told in a notice.
  expect(await page.evaluate('notices.filter((text) => /block|error/i.test(text) && !/running/.test(text))')).toEqual(
    [],
  );
  expect(problems).toEqual([]);
});
