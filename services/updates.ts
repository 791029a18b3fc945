import type { Route } from './server.ts';

export const updates = (): Route[] => [
  {
    method: 'GET',
    path: '/tavlon4/application/tavlon4_update_info.json',
    answer: () => ({ body: { new_version: '4.11.15', update_url: '' } }),
  },
];
