import type { Plugin } from 'vite';
import { start_services } from '../services/server.ts';
import { dev_pages } from './dev_pages.ts';

/** Lets the development server list its pages, and gives them the local services in place of the maker's. */
export const dev_server: Plugin = {
  name: 'dev-server',
  apply: 'serve',
  configureServer(server) {
    if (process.env.VITEST) return;
    const services = start_services(['resources']);
    server.middlewares.use('/client_config.json', async (_request, response) => {
      const config = await fetch(`${(await services).url}/client_config.json`);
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
