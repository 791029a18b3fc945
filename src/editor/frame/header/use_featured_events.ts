import { useEffect, useState } from 'react';
import { get_client_config } from '#app/config/client_config.ts';
import { app_store, useAppSelector } from '#app/store/app_store.ts';
import { action_set_operation_data, type OperationData } from '#app/store/header_state.ts';
import { page_storage } from '#app/utils/page_storage.ts';

const SEEN = 'lastest_act_update_id';

type Answer = {
  act_list: OperationData['header_act_list'];
  act_window: OperationData['workspace_act'];
  lastest_act_update_id: string;
};

/** Asked for on the side: nobody waits for it, so a failure is not told. */
async function fetch_activity_list() {
  const url = `${get_client_config().creation_api}/tavlon/activity/choiceness/list`;
  const response = await fetch(url, { credentials: 'include' });
  if (!response.ok) throw new Error(`Featured events: ${response.status}`);
  const { act_list, act_window, lastest_act_update_id = '' }: Partial<Answer> = await response.json();
  // Where there is no event, the service may leave out what would tell of it.
  const { header_act_list, workspace_act } = app_store.get_state().header_state.operation_data;
  return {
    header_act_list: act_list ?? header_act_list,
    workspace_act: act_window?.cover_url ? act_window : workspace_act,
    lastest_act_update_id,
  };
}

/** The events that the maker features at the moment. They are news until the pointer has passed over their entry. */
export function useFeaturedEvents() {
  const is_on = useAppSelector((state) => state.common_state.ui_cfg?.operation_entry ?? false);
  const { header_act_list: list, lastest_act_update_id } = useAppSelector((state) => state.header_state.operation_data);
  const [seen, set_seen] = useState(() => page_storage.get(SEEN));
  useEffect(() => {
    if (!is_on) return;
    fetch_activity_list().then(
      (data) => app_store.dispatch(action_set_operation_data(data)),
      (error) => console.log('err', error),
    );
  }, [is_on]);
  const look = () => {
    page_storage.set(SEEN, lastest_act_update_id);
    set_seen(lastest_act_update_id);
  };
  return { list, has_news: is_on && list.length > 0 && seen !== lastest_act_update_id, look };
}
