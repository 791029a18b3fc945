import { get_intl } from '#app/i18n/intl.ts';
import { app_store } from '#app/store/app_store.ts';
import {
  action_clear_ranking,
  action_set_cv_state,
  type RankingEntry,
  RankingLoadingStatus,
} from '../cloud_variable_state.ts';
import { rank_players } from './rank_players.ts';

export const is_ranking_show = () => app_store.get_state().cloud_variable_state.is_ranking_show;

/** Only a number can be ranked. Tells whether the panel has opened and needs its rows. */
export function show_ranking(value: unknown) {
  if (is_ranking_show() || typeof value !== 'number' || Number.isNaN(value)) return false;
  app_store.dispatch(action_set_cv_state({ is_ranking_show: true, value }));
  return true;
}

export function hide_ranking() {
  if (is_ranking_show()) app_store.dispatch(action_clear_ranking());
}

export function own_ranking_entry(): RankingEntry {
  const { userinfo_state: user, cloud_variable_state } = app_store.get_state();
  const nickname = user.nickname || get_intl().formatMessage({ id: 'cloud_variable/not_logged_in_user' });
  return { identifier: user.user_id, nickname, avatar_url: user.avatar, value: cloud_variable_state.value };
}

export function handle_ranking_result(items: unknown[]) {
  if (!is_ranking_show()) return;
  const ranked = rank_players(items, own_ranking_entry());
  app_store.dispatch(action_set_cv_state({ ...ranked, loading_status: RankingLoadingStatus.DONE }));
}
