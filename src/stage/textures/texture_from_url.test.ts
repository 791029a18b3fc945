// @vitest-environment page
import { expect, test, vi } from 'vitest';
import { show_instead } from '#assets/resources/stand_ins.ts';
import { texture_from_url } from './texture_from_url.ts';

const size = { width: 12_000, height: 12_000 };
// This runs before the imports, but `size` is read only when an image is loaded, and by then it is
// set.
vi.mock('#app/utils/load_undecoded.ts', () => ({
  load_undecoded: async () => ({ ...size, naturalWidth: size.width, naturalHeight: size.height }),
}));

test('a bitmap that is too large for the page is not decoded again', async () => {
  const decode = vi.fn();
  vi.stubGlobal('fetch', decode);
  show_instead('data:image/png;base64,huge', 'data:image/svg+xml;base64,smaller');
  const texture = await texture_from_url('data:image/png;base64,huge');
  expect(texture).toMatchObject(size);
  expect(decode).not.toHaveBeenCalled();
});
