import type { Route } from './server.ts';

/** Takes usage reports and keeps none. */
export const reports = (): Route[] => [{ method: 'POST', path: '/report/:product', answer: () => ({ status: 204 }) }];
