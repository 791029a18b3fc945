import type { Route } from './server.ts';

export const online_check = (): Route[] => [
  { method: 'GET', path: '/tarsk/online/check', answer: () => ({ status: 204 }) },
];
