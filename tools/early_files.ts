import type { IndexHtmlTransformContext, Plugin } from 'vite';

/** What the first page needs as soon as its small boot script has run. */
function first_files({ bundle = {} }: IndexHtmlTransformContext) {
  const page = Object.values(bundle).find(
    (chunk) => chunk.type === 'chunk' && chunk.facadeModuleId?.endsWith('/start/page.ts'),
  );
  if (page?.type !== 'chunk') return [];
  const scripts = [page.fileName, ...page.imports].map((file) => ({ rel: 'modulepreload', href: `./${file}` }));
  const settings = { rel: 'preload', as: 'fetch', crossorigin: 'use-credentials', href: './client_config.json' };
  return [...scripts, settings];
}

/** Lets the browser fetch the editor's files while it still reads and draws the boot page. */
export const early_files: Plugin = {
  name: 'early-files',
  transformIndexHtml: {
    order: 'post',
    handler: (_html, context) => first_files(context).map((attrs) => ({ tag: 'link', attrs, injectTo: 'head' })),
  },
};
