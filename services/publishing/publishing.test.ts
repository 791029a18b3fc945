import { expect, test } from 'vitest';
import { start_test_services } from '../testing.ts';

test('the covers that an author has chosen are offered again, each once and the latest first', async () => {
  await using services = await start_test_services([]);
  const user = services.add_user();
  const id = await user.save_work({ name: 'Cat' });
  const [sun, moon, screenshot] = await Promise.all(['sun', 'moon', 'screenshot'].map((text) => user.upload(text)));
  for (const cover_url of [sun, moon, sun]) await user.publish_work(id, { cover_url, if_default_cover: 2 });
  await user.publish_work(id, { cover_url: screenshot });
  const answer = await user.request('GET', `/tavlon/work/cover/${id}/recentCovers`);
  expect(await answer.json()).toEqual({ items: [sun, moon] });
});

test('a work that was renamed since its release is updated under its new name, and comes back from the recycle bin', async () => {
  await using services = await start_test_services([]);
  const user = services.add_user();
  const work_id = await user.save_work({ name: 'Cat' });
  await user.publish_work(work_id, { name: 'Cat' });
  await user.save_work({ work_id, name: 'Moth' });
  const name = async () => (await (await user.request('GET', `/tavlon/work/detail/${work_id}`)).json()).name;
  expect(await name()).toBe('Moth');
  await user.request('DELETE', `/tavlon/common/work/${work_id}/temporarily`);
  await user.publish_work(work_id, { name: 'Moth race' });
  expect(await name()).toBe('Moth race');
  expect((await user.request('GET', `/tavlon/work/ide/load/${work_id}`)).status).toBe(200);
});
