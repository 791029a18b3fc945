import type { Service } from './service.ts';

/** Takes usage reports and keeps none; tells the page its IP address, which goes with them. */
export const reports: Service = ({ app }) => {
  app.post('/report/:product', (c) => c.body(null, 204));
  app.get('/address', (c) => c.text('127.0.0.1'));
};
