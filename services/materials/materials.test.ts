import { expect, test } from 'vitest';
import { start_test_services, type TestServices } from '../testing.ts';

const GROUPS = '/web/materials/groups';

function new_user(services: TestServices) {
  const user = services.add_user();
  const ask = async (method: string, path: string, body?: unknown) => (await user.request(method, path, body)).json();
  return {
    ...user,
    ask,
    group_names: async () => (await ask('GET', GROUPS)).items.map(({ name }: { name: string }) => name),
  };
}

test('a new group follows the default one, which stays first and cannot be deleted', async () => {
  await using services = await start_test_services([]);
  const user = new_user(services);
  const first = await user.ask('POST', GROUPS, { name: 'a' });
  await user.ask('POST', GROUPS, { name: 'b' });
  expect(await user.group_names()).toEqual(['我的分组', 'b', 'a']);
  await user.ask('PUT', `${GROUPS}/${first}/sort?ordinal=0`);
  expect(await user.group_names()).toEqual(['我的分组', 'a', 'b']);
  const [default_group] = (await user.ask('GET', GROUPS)).items;
  expect((await user.request('DELETE', `${GROUPS}/${default_group.id}`)).status).toBe(422);
});

test('a group takes a mall material once, and nobody else reaches the copy', async () => {
  await using services = await start_test_services([]);
  const [user, other] = [new_user(services), new_user(services)];
  const group = await user.ask('POST', GROUPS, { name: 'a' });
  const collect = (who: typeof user) => who.ask('POST', '/web/materials/1004/collection', { items: [group] });
  const { material } = await collect(user);
  expect(await collect(user)).toMatchObject({ error_message: 'a' });
  expect(await collect(other)).toEqual({ error_code: 'Group-Not-Found' });
  expect((await other.request('DELETE', `${GROUPS}/materials/${material.id}`)).status).toBe(404);
  expect((await other.ask('GET', `${GROUPS}/materials/`)).total).toBe(0);
  expect((await user.ask('GET', `${GROUPS}/${group}/materials/`)).items).toEqual([material]);

  const most_collected = async (who: typeof user) =>
    (await who.ask('GET', '/web/materials?sort=MOST_COLLECTED')).items[0];
  expect(await most_collected(user)).toMatchObject({ id: '1004', n_collections: 1, is_collected: true });
  expect(await most_collected(other)).toMatchObject({ id: '1004', is_collected: false });
  await user.request('DELETE', `${GROUPS}/${group}`);
  expect(await most_collected(other)).toMatchObject({ n_collections: 0 });
});

test('only a file of the store becomes an uploaded material', async () => {
  await using services = await start_test_services([]);
  const user = new_user(services);
  const path = `${GROUPS}/${await user.ask('POST', GROUPS, { name: 'a' })}/material`;
  const add = (resource_url: string) => user.request('POST', path, { name: '{été２', file_type: 'ROLE', resource_url });
  expect([(await add('https://elsewhere.example/a.png')).status, (await add(await user.upload('x'))).status]).toEqual([
    422, 200,
  ]);
  expect((await user.ask('GET', `${GROUPS}/materials/?name={ETE2`)).total).toBe(1);
});
