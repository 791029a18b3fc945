import { expect, test } from 'vitest';
import { start_test_services } from '../testing.ts';

test('works are listed by filter and page, named apart, and come back from the bin when saved again', async () => {
  await using services = await start_test_services([]);
  const user = services.add_user();
  const read = async (path: string) => (await user.request('GET', path)).json();
  const cat = await user.save_work({ name: 'Cat' });
  await user.save_work({ name: 'Old cat', version: '' });
  await user.save_work({ name: 'Éléphant' });
  async function list(filter: Record<string, string> = {}) {
    const query = new URLSearchParams({ published_status: '3', version_no: '1', offset: '0', limit: '11', ...filter });
    const { items, total } = await read(`/tavlon/r2/work/ide/list?${query}`);
    return [total, ...items.map(({ name }: { name: string }) => name)];
  }
  expect(await list({ offset: '1', limit: '1' })).toEqual([3, 'Old cat']);
  expect(await list({ name: 'CAT' })).toEqual([2, 'Old cat', 'Cat']);
  expect(await list({ name: 'ele' })).toEqual([1, 'Éléphant']);
  expect(await list({ name: '_' })).toEqual([0]);
  expect(await list({ version_no: '3' })).toEqual([1, 'Old cat']);
  expect(await list({ version_no: '4', published_status: '2' })).toEqual([2, 'Éléphant', 'Cat']);
  expect(await list({ published_status: '1' })).toEqual([0]);

  expect(await read('/tavlon/work/checkname?name=Cat')).toEqual({ name: 'Cat(1)' });
  expect(await read(`/tavlon/work/checkname?name=Cat&work_id=${cat}`)).toEqual({ name: 'Cat' });

  await user.request('DELETE', `/tavlon/common/work/${cat}/temporarily`);
  expect([await list(), await read(`/tavlon/work/ide/load/${cat}`)]).toEqual([
    [2, 'Éléphant', 'Old cat'],
    { error_code: '40204007' },
  ]);
  const work_url = await user.upload('{"second":true}');
  await user.save_work({ work_id: cat, name: 'Cat', work_url });
  expect((await read(`/tavlon/work/ide/load/${cat}`)).source_urls).toEqual([work_url, expect.any(String)]);
});

test('a work whose document is not in the store is not acknowledged', async () => {
  await using services = await start_test_services([]);
  const user = services.add_user();
  for (const work_url of ['', `${services.url}/files/missing`, 'https://elsewhere.example/a.tpx4'])
    await expect(user.save_work({ work_url })).rejects.toThrow('40204012');
});

test('a request that comes again makes neither a second work nor a second version, and gets the same answer', async () => {
  await using services = await start_test_services([]);
  const user = services.add_user();
  const work_url = await user.upload('{}');
  const work_id = await user.save_work({ work_url });
  expect(await user.save_work({ work_url })).toBe(work_id);
  expect(await user.save_work({ work_id, work_url })).toBe(work_id);
  const next = { work_id, work_url: await user.upload('{}'), name: 'Work', orientation: 1, version: '4.11.15' };
  for (const _ of [1, 2]) {
    const answer = await user.request('POST', '/tavlon/r2/work', { ...next, work_source_label: 1, save_type: 1 });
    expect(await answer.json()).toEqual({ id: work_id, replaced_url: work_url, is_coll_work: false });
  }
  const saved_by_user = { nickname: 'Child 1', avatual_url: expect.stringMatching(/^data:image/) };
  const history = await user.request('GET', `/tavlon/work/archive/${work_id}`);
  expect(await history.json()).toMatchObject([saved_by_user, saved_by_user]);
});
