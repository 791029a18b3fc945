import { expect, test } from 'vitest';
import { start_services } from './server.ts';

test('the local services answer as the maker’s do, and fail when a test asks for it', async () => {
  await using services = await start_services();
  const get = (path: string, init?: RequestInit) => fetch(services.url + path, init);
  const work = await (await get('/tavlon/work/ide/load/1001')).json();
  const document = await (await get(new URL(work.source_urls[0]).pathname)).json();
  expect(document).toMatchObject({ project_name: work.name, version: 25 });
  expect((await get('/tavlon/work/ide/load/none')).status).toBe(422);
  expect((await get('/tarsk/online/check')).status).toBe(204);
  expect((await get('/..%2f..%2fpackage.json')).status).toBe(404);

  services.set_fault('/tarsk/online/check', { status: 500 });
  expect((await get('/tarsk/online/check')).status).toBe(500);
  services.set_fault('/tarsk/online/check', { drop: true });
  await expect(get('/tarsk/online/check')).rejects.toThrow();
  services.set_fault('/tarsk/online/check', undefined);
  expect((await get('/tarsk/online/check')).status).toBe(204);
});
