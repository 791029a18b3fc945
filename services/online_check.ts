import type { Service } from './service.ts';

export const online_check: Service = ({ app }) => {
  app.get('/tarsk/online/check', (c) => c.body(null, 204));
};
