import type { Service } from './service.ts';

/** There are none. */
export const featured_events: Service = ({ app }) => {
  app.get('/tavlon/activity/choiceness/list', (c) =>
    c.json({
      act_list: [],
      act_window: { cover_url: [], act_url: '', frame_rate: 0, frame_number: 0, count_color: '', icon: '' },
      lastest_act_update_id: '',
    }),
  );
};
