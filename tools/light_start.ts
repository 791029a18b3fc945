import type { Plugin } from 'vite';

/** Parts that a page must not load before they are used. Their slices, flows, blocks and categories are small and always there. */
const LATE_PARTS =
  /\/src\/features\/(painter|midi_painter|hardware|ai)\/(?!block_images\/|.*_(state|states|actions|feature|blocks|category|categories)\.ts$)/;
const LATE_PACKAGES = /\/node_modules\/(lottie-web|wasm-media-encoders)\//;

/** Fails the build when the editor's first files hold a part that should come later. */
export const light_start: Plugin = {
  name: 'light-start',
  generateBundle(_options, bundle) {
    const first = new Set<string>();
    const follow = (name: string) => {
      const chunk = bundle[name];
      if (chunk?.type !== 'chunk' || first.has(name)) return;
      first.add(name);
      chunk.imports.forEach(follow);
      const late = Object.keys(chunk.modules).find((id) => LATE_PARTS.test(id) || LATE_PACKAGES.test(id));
      if (late) this.error(`${late} would be loaded with the first page. Load it with import() when it is needed.`);
    };
    for (const [name, chunk] of Object.entries(bundle))
      if (chunk.type === 'chunk' && chunk.facadeModuleId?.endsWith('/start/page.ts')) follow(name);
    if (!first.size) this.error('The first page has not been found.');
  },
};
