import { assign_state, create_action, create_reducer } from '#app/store/actions.ts';
import type { CloudVariableRecord } from '#document/project_document.ts';

/** `identifier` is the user's id. */
export type RankingEntry = { identifier: string; nickname: string; avatar_url: string; value: unknown };

export const RankingLoadingStatus = { LOADING: 0, DONE: 1, ERROR: 2 } as const;

type Ranking = {
  is_ranking_show: boolean;
  /** The user's own value when the ranking was asked for. */
  value?: number;
  /** The best first. */
  user_list: RankingEntry[];
  /** The user's place, from 1; absent when they are not in the list. */
  rank_num?: number;
  loading_status: (typeof RankingLoadingStatus)[keyof typeof RankingLoadingStatus];
};

type CloudVariableState = Ranking & {
  /** The document's records, the oldest first. */
  records: CloudVariableRecord[];
};

const hidden: Ranking = { is_ranking_show: false, user_list: [], loading_status: RankingLoadingStatus.LOADING };

export const action_set_cv_state = create_action<Partial<CloudVariableState>>('cloud_variable/action_set_cv_state');
export const action_clear_ranking = create_action('cloud_variable/action_clear_ranking');

export const cloud_variable_state = create_reducer<CloudVariableState>({ ...hidden, records: [] }, (on) => {
  on(action_set_cv_state, assign_state);
  on(action_clear_ranking, ({ records }) => ({ ...hidden, records }));
});
