import { existsSync, readdirSync } from 'node:fs';

/** Pages for trying a part by itself: `packages/plyk/dev/index.html` is one. They are built apart from the editor. */
export const dev_pages = ['packages', 'src']
  .flatMap((folder) => readdirSync(folder).map((name) => `${folder}/${name}/dev/index.html`))
  .filter((page) => existsSync(page));
