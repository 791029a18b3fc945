import { expect, test } from 'vitest';
import { start_test_services } from './testing.ts';

const LIST = '/tavlon/r2/work/ide/list?published_status=3&version_no=1&offset=0&limit=11';
const GROUPS = '/web/backpacks/groups';
const MATERIALS = '/web/backpacks/materials';
const materials_of = (group_id: string) => `/web/v4/backpacks/materials/${group_id}/materials?offset=0&limit=25`;

test('no request gives one user’s works or backpack to another, or changes them', async () => {
  await using services = await start_test_services([]);
  const [owner, other] = [services.add_user(), services.add_user()];
  const read = async (path: string, user = owner) => (await user.request('GET', path)).json();
  const id = await owner.save_work({ name: 'Secret' });
  const [{ code }] = await read(`/tavlon/work/archive/${id}`);
  const material = { name: 'Cat', preview_url: '', resource_url: await owner.upload('{}') };
  const material_id = (await (await owner.request('POST', MATERIALS, material)).json()).id;
  const group_id = (await (await owner.request('POST', GROUPS, { name: 'Pets' })).json()).id;
  await owner.request('PUT', `${MATERIALS}/${material_id}?group_id=${group_id}`);
  const others_material = (await (await other.request('POST', MATERIALS, material)).json()).id;
  const everything = () =>
    Promise.all([LIST, GROUPS, materials_of(group_id), `/tavlon/work/archive/${id}`].map((path) => read(path)));
  const before = await everything();
  expect(before[2].items).toMatchObject([material]);

  const attempts: [method: string, path: string, body?: object][] = [
    ['GET', `/tavlon/work/ide/load/${id}`],
    ['GET', `/tavlon/work/archive/${id}`],
    ['GET', `/tavlon/work/checkname?name=a&work_id=${id}`],
    ['POST', '/tavlon/work/tpx/decode', { code }],
    ['DELETE', `/tavlon/common/work/${id}/temporarily`],
    ['DELETE', `/tarsk/work/${id}/temporarily`],
    ['PUT', `/web/works/r2/unpublish/${id}`],
    ['GET', `/tavlon/work/detail/${id}`],
    ['GET', `/collaboration/user/${id}`],
    ['GET', `/tavlon/work/cover/${id}/recentCovers`],
    ['POST', '/tavlon/cv/tv4/variables', { work_id: id, name: 'a', type: 1 }],
    ['POST', '/tavlon/cv/tv4/variables/delete', { work_id: id, cvid: 'a' }],
    ['POST', `/tavlon/cv/tv4/sync/${id}`, []],
    ['GET', `/tavlon/cv/dashboard/works/${id}`],
    ['DELETE', `/tavlon/cv/dashboard/works/${id}/private-variables`],
    ['GET', materials_of(group_id)],
    ['PUT', `${GROUPS}/${group_id}`, { name: 'Mine' }],
    ['DELETE', `${GROUPS}/${group_id}`],
    ['PUT', `${MATERIALS}/${material_id}?name=Mine`],
    ['PUT', `${MATERIALS}/${others_material}?group_id=${group_id}`],
    ['DELETE', `${MATERIALS}/${material_id}`],
  ];
  for (const [method, path, body] of attempts) {
    const anonymous = { method, body: JSON.stringify(body), headers: { 'content-type': 'application/json' } };
    for (const { status } of [await other.request(method, path, body), await fetch(services.url + path, anonymous)])
      expect([401, 403, 404], `${method} ${path}`).toContain(status);
  }
  expect((await fetch(`${services.url}/tavlon/work/ide/load/${id}`)).status).toBe(401);
  await expect(other.save_work({ work_id: id })).rejects.toThrow('40204003');
  await expect(other.publish_work(id)).rejects.toThrow('40204003');
  expect(await read(LIST, other)).toEqual({ items: [], total: 0 });
  expect(await read(GROUPS, other)).toMatchObject([{ is_default: true }]);
  expect(await everything()).toEqual(before);
});
