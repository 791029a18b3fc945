import { useEffect, useRef } from 'react';
import { app_store, useAppSelector } from '#app/store/app_store.ts';
import { is_near_bottom } from '#app/utils/elements.ts';
import { action_fetch_groups, action_fetch_materials } from './backpack_actions.ts';
import { action_clear_backpack_state, action_set_selected_group_id, LoadStatus } from './backpack_state.ts';

const BACKPACK_SCROLL_THRESHOLD = 125;
const FIRST_PAUSE = 1000;
const LONGEST_PAUSE = 60_000;

/** Keeps a group selected, and its list filled as far as it is scrolled. Gives the props of the scrolling element. */
export function useBackpackLoading() {
  const { groups, materials, selected_group_id, load_status, failed_pages } = useAppSelector(
    (state) => state.backpack_state,
  );
  const ref = useRef<HTMLDivElement>(null);

  useEffect(() => {
    app_store.dispatch(action_fetch_groups());
    return () => void app_store.dispatch(action_clear_backpack_state());
  }, []);

  // A deleted group hands the selection to the one that takes its place.
  const position = useRef(0);
  useEffect(() => {
    const index = groups.findIndex(({ id }) => id === selected_group_id);
    const successor = groups[position.current] ?? groups.at(-1);
    if (index >= 0) position.current = index;
    else if (successor) app_store.dispatch(action_set_selected_group_id(successor.id));
  }, [groups, selected_group_id]);

  useEffect(() => {
    if (selected_group_id) app_store.dispatch(action_fetch_materials({ group_id: selected_group_id }));
  }, [selected_group_id]);

  function fetch_if_at_bottom() {
    const { load_status, selected_group_id: group_id } = app_store.get_state().backpack_state;
    const list = ref.current;
    if (!list || !group_id || load_status !== LoadStatus.LOADED) return;
    if (is_near_bottom(list, BACKPACK_SCROLL_THRESHOLD)) app_store.dispatch(action_fetch_materials({ group_id }));
  }
  // biome-ignore lint/correctness/useExhaustiveDependencies: looks again whenever the list or its status has changed
  useEffect(() => {
    const pause = failed_pages && Math.min(FIRST_PAUSE * 2 ** (failed_pages - 1), LONGEST_PAUSE);
    const timer = setTimeout(fetch_if_at_bottom, pause);
    return () => clearTimeout(timer);
  }, [load_status, materials, failed_pages]);

  return { ref, onScroll: fetch_if_at_bottom };
}
