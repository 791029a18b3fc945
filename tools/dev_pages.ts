import { existsSync, readdirSync } from 'node:fs';

/** Pages for trying one part alone. They are built apart from the editor. */
export const dev_pages = [
  'packages/plyk/dev/index.html',
  // Finder and Explorer leave files of their own in the folders that they show.
  ...readdirSync('dev')
    .map((name) => `dev/${name}/index.html`)
    .filter((page) => existsSync(page)),
];
