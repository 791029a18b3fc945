import { existsSync, readFileSync } from 'node:fs';
import { basename, join } from 'node:path';
import { serveStatic } from '@hono/node-server/serve-static';
import { local_config } from './local_config.ts';
import type { App } from './service.ts';

/** The build names these after their content. */
const NAMED_BY_CONTENT = /^\/assets\/.*-[\w-]{8}\.\w+$/;

/** Serves the editor's page and the files beside it, with a configuration that points to the local services. */
export function serve_pages(app: App, folders: string[], url: string, damaged_file?: string) {
  const roots = folders.filter((folder) => existsSync(folder));
  app.get('*', async (c, next) => {
    await next();
    // The next build is served under the same URLs. Whoever has a file already needs no line to use it again.
    const is_lasting = c.res.ok && NAMED_BY_CONTENT.test(c.req.path);
    c.header('cache-control', is_lasting ? 'max-age=31536000, immutable' : 'no-cache');
    if (c.res.ok && c.req.path.endsWith('.sw')) c.header('content-type', 'text/javascript');
  });
  app.get('/client_config.json', (c) => {
    const file = roots.map((root) => join(root, 'client_config.json')).find((path) => existsSync(path));
    if (!file) return c.notFound();
    const config = local_config(readFileSync(file, 'utf8'), url);
    // Only its name: anybody in the network may ask.
    return c.json({ ...config, platform: 'tavlon4', damaged_file: damaged_file && basename(damaged_file) });
  });
  for (const root of roots) app.get('*', serveStatic({ root }));
}
