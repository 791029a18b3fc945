import manifest from '../package.json' with { type: 'json' };
import { OUTSIDE_PATH } from './outside_sites.ts';
import type { Service } from './service.ts';

export const updates: Service = ({ app, url }) => {
  app.get('/tavlon4/application/tavlon4_update_info.json', (c) =>
    c.json({ new_version: manifest.version, update_url: `${url}${OUTSIDE_PATH}/download` }),
  );
};
