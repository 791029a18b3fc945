import { isAxiosError } from 'axios';
import { useEffect, useState } from 'react';
import { with_user } from '#app/ask_to_sign_in.ts';
import { get_client_config } from '#app/config/client_config.ts';
import { http_request } from '#app/http/http_client.ts';
import { app_store, useAppSelector } from '#app/store/app_store.ts';
import { show_dialog } from '#app/store/dialog_state.ts';
import { open_url } from '#app/utils/navigation.ts';
import { compare_versions } from '#app/utils/versions.ts';
import { CollRole } from '#coll';
import { ESaveType } from '#document/save_request.ts';
import { action_set_restore_history_open_v3_dialog } from '#files/dialogs/restore_history_open_v3_dialog_state.ts';
import { ZuiButton } from '#ui_kit/buttons/zui_button.tsx';
import { close_confirm, show_confirm } from '#ui_kit/dialogs/show_confirm.ts';
import { useText } from '#ui_kit/use_text.ts';
import { action_set_selected_code, action_show_restore_history_page } from '../restore_history_list_state.ts';
import { format_day, format_seconds, format_time } from '../works/work_times.ts';
import { HistoryMessageType, post_history_message } from './history_page_bridge.ts';

/** As the service spells it. */
type HistoryVersion = {
  archive_id: string | number;
  code: string;
  /** Of the editor that saved it. */
  version?: string;
  date_desc: string;
  /** In seconds. */
  ceation_at: number;
  nickname: string;
  avatual_url: string;
  save_type: number;
};

/** Where the editor at `base` shows a version. */
export const version_url = (base: string, code: string) =>
  `${base}?${new URLSearchParams({ pid: get_client_config().api.pid, code })}`;

const is_of_this_editor = ({ version }: HistoryVersion) =>
  Boolean(version) && compare_versions(version ?? '', '4.0.0') !== -1;

/** The current version comes first. */
async function fetch_versions(work_id?: string) {
  const url = `${get_client_config().creation_api}/tavlon/work/archive/${work_id}`;
  const versions = await with_user(() => http_request<HistoryVersion[]>({ url, withCredentials: true }));
  if (!versions.length) throw new Error('The work has no versions.');
  return versions;
}

function give_up(error: unknown) {
  app_store.dispatch(action_show_restore_history_page(false));
  if (!isAxiosError(error) || String(error.response?.data?.error_code) !== '40204003') return;
  show_confirm({
    title: 'confirm_dialog/hint',
    tip: 'restore_history_version/no_permission',
    btn_right: { text: 'open_project_error/confirm', callback: close_confirm },
    disable_close_btn: true,
  });
}

function select_version(version: HistoryVersion) {
  const open_callback = () => void app_store.dispatch(action_set_selected_code(version.code));
  if (is_of_this_editor(version)) return open_callback();
  const open_old_callback = () => open_url(version_url(get_client_config().tavlon, version.code));
  app_store.dispatch(action_set_restore_history_open_v3_dialog({ open_callback, open_old_callback }));
  app_store.dispatch(show_dialog({ dialog_type: 'restore_history_open_v3' }));
}

const minute_of = ({ ceation_at }: HistoryVersion) => Math.floor(ceation_at / 60);

type RowProps = { version: HistoryVersion; is_coll_work: boolean; has_twin: boolean };

/** Versions of the same minute show their seconds. */
function VersionRow({ version, is_coll_work, has_twin }: RowProps) {
  const text = useText();
  const { date_desc, ceation_at, save_type, nickname, avatual_url } = version;
  const date = new Date(ceation_at * 1000);
  const day = ['Today', 'Yesterday'].includes(date_desc)
    ? text(`restore_history_version/${date_desc}`)
    : format_day(date);
  const saver =
    save_type === ESaveType.AUTO ? (
      text('restore_history_version/auto_save')
    ) : (
      <>
        {nickname}
        {avatual_url && <img src={avatual_url} alt="" />}
      </>
    );
  const generation = is_of_this_editor(version) ? 'TV4' : 'TV3';
  return (
    <>
      {day} {has_twin ? format_seconds(date) : format_time(date)}
      <small>{is_coll_work ? saver : generation}</small>
    </>
  );
}

/** The selected row is the one that the preview shows, and the one that the button restores. */
export function HistoryVersionList() {
  const { work_id, role, is_coll_work } = useAppSelector((state) => state.project_state);
  const code = useAppSelector((state) => state.restore_history_list_state.code);
  const [versions, set_versions] = useState<HistoryVersion[]>([]);
  const text = useText();
  useEffect(() => {
    fetch_versions(work_id).then((fetched) => {
      set_versions(fetched);
      // Without a preview there is no way back, so the current version is shown whatever saved it.
      app_store.dispatch(action_set_selected_code(fetched[0]?.code ?? ''));
    }, give_up);
  }, [work_id]);

  const is_author = role === CollRole.Author;
  return (
    <aside className="history-versions">
      <h2>{text('restore_history_version/select_history_version')}</h2>
      <ul>
        {versions.map((version, index) => (
          <li key={version.archive_id}>
            <button
              type="button"
              aria-current={version.code === code}
              onClick={() => version.code !== code && select_version(version)}
            >
              {index === 0 ? (
                text('restore_history_version/current_version')
              ) : (
                <VersionRow
                  {...{ version, is_coll_work }}
                  has_twin={versions.some((other) => other !== version && minute_of(other) === minute_of(version))}
                />
              )}
            </button>
          </li>
        ))}
      </ul>
      <ZuiButton
        margin="16px"
        disable={!is_author || !code || code === versions[0]?.code}
        onClick={() => post_history_message(HistoryMessageType.RESTORE_HISTORY, true, { code })}
      >
        {text(`restore_history_version/${is_author ? 'restore_to_this_version' : 'prevent_restore'}`)}
      </ZuiButton>
    </aside>
  );
}
