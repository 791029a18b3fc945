import { resolve } from 'node:path';
import type { Plugin, ViteDevServer } from 'vite';
import { dev_pages } from './dev_pages.ts';

/** Apart from the user's own works, and with a port of its own. */
const DATA_FOLDER = resolve('.cache/dev_data');

async function start_dev_services(server: ViteDevServer) {
  // As an import they would belong to Vite's settings, which every build and test run reads.
  const load = (name: string) => server.ssrLoadModule(`/services/${name}.ts`);
  const { claim_folder } = (await load('claim_folder')) as typeof import('../services/claim_folder.ts');
  const { start_services } = (await load('server')) as typeof import('../services/server.ts');
  const claim = await claim_folder(DATA_FOLDER);
  if ('url' in claim) return claim.url;
  // Vite takes the next port when its own is in use.
  const origins = [0, 1, 2, 3].map((step) => `http://127.0.0.1:${server.config.server.port + step}`);
  return start_services(claim.server.unref(), { folder: DATA_FOLDER, pages: ['resources'], origins }).url;
}

/** Lets the development server list its pages, and gives them the local services in place of the maker's. */
export const dev_server: Plugin = {
  name: 'dev-server',
  apply: 'serve',
  // The services' own host: from any other, browsers keep their sign-in cookie back.
  config: () => ({ server: { host: '127.0.0.1' } }),
  // Hot reloading starts with an inline script, which the page's policy would block.
  transformIndexHtml: (html) => html.replace(/<meta\s+http-equiv="Content-Security-Policy"[^>]*>/, ''),
  configureServer(server) {
    if (process.env.VITEST) return;
    const services = start_dev_services(server);
    server.middlewares.use('/client_config.json', async (_request, response) => {
      const config = await fetch(`${await services}/client_config.json`);
      response.setHeader('content-type', 'application/json');
      response.end(await config.text());
    });
    const print_urls = server.printUrls;
    server.printUrls = () => {
      print_urls();
      for (const page of dev_pages) server.config.logger.info(`  ➜  ${server.resolvedUrls?.local[0]}${page}`);
    };
  },
};
