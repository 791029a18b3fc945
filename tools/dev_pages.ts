import { readdirSync } from 'node:fs';

/** Pages for trying one part alone. They are built apart from the editor. */
export const dev_pages = [
  'packages/plyk/dev/index.html',
  ...readdirSync('dev').map((name) => `dev/${name}/index.html`),
];
