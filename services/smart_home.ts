import type { Service } from './service.ts';

/** The smart-home service talks to a vendor's cloud, which nothing on this machine can stand in for. */
export const smart_home: Service = ({ app }) => {
  app.get('/api/tavlon/lvmi/auth', (c) => c.body(null, 503));
};
