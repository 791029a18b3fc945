import type { Route } from './server.ts';

/** There are none. */
export const featured_events = (): Route[] => [
  {
    method: 'GET',
    path: '/tavlon/activity/choiceness/list',
    answer: () => ({
      body: {
        act_list: [],
        act_window: { cover_url: [], act_url: '', frame_rate: 0, frame_number: 0, count_color: '', icon: '' },
        lastest_act_update_id: '',
      },
    }),
  },
];
