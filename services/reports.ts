import type { Route } from './server.ts';

/** Takes usage reports and keeps none; tells the page its address, which goes with them. */
export const reports = (): Route[] => [
  { method: 'POST', path: '/report/:product', answer: () => ({ status: 204 }) },
  { method: 'GET', path: '/address', answer: () => ({ body: Buffer.from('127.0.0.1') }) },
];
