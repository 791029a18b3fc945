import { expect, test } from 'vitest';
import { start_test_services } from './testing.ts';

const read = async (url: string) => (await fetch(url)).json();

test('every sample is in one category, and all files that the lists name are served', async () => {
  await using services = await start_test_services(['resources']);
  const api = `${services.url}/tavlon/sample`;
  const samples: Record<string, string>[] = [];
  for (const { label_id } of (await read(`${api}/categories?type=4`)).items) {
    samples.push(...(await read(`${api}/samples?type=4&label_id=${label_id}&offset=0&limit=11`)).items);
  }
  const newest = await read(`${api}/samples?type=4&offset=0&limit=5`);
  expect(newest).toMatchObject({ offset: 0, limit: 5, total: samples.length, items: { length: 5 } });
  expect(new Set(samples.map(({ id }) => id)).size).toBe(7);

  const files = samples
    .flatMap(({ background_url, preview_url, tpx_url }) => [background_url, preview_url, tpx_url])
    .flatMap((localised = '') => Object.values<string>(JSON.parse(localised)));
  for (const { background_url, target_url } of (await read(`${api}/banners?type=0`)).items) {
    const { origin, searchParams } = new URL(target_url);
    expect(origin).toBe(services.url);
    files.push(background_url, JSON.parse((await read(`${api}/${searchParams.get('code')}`)).tpx_url).fr);
  }
  for (const url of new Set(files)) expect([url, (await fetch(url, { method: 'HEAD' })).status]).toEqual([url, 200]);
});
