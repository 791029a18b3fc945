/*
 * Shows how much capacity the selected work takes by kind of data, and offers to clear what
 * players have stored in it. The component reads `work_info` from the store and shows zeros, with
 * the button disabled, until it has come. A click leads to `ask_to_clear`, which reads the store
 * afresh and shows either a question or a notice. Agreeing dispatches the deletion, whose handler
 * then loads the numbers again.
 */
import { is_online } from '#app/http/check_online.ts';
import { app_store, useAppSelector } from '#app/store/app_store.ts';
import { LIST_SIZE } from '#cloud_data';
import type { ConfirmDialogSetting } from '#ui_kit/dialogs/confirm_dialog.tsx';
import { close_confirm, show_confirm } from '#ui_kit/dialogs/show_confirm.ts';
import { show_error_toast } from '#ui_kit/notices/show_error_toast.ts';
import { Icon, LegacyButton } from '#ui_kit/ui_kit_index.ts';
import { useText } from '#ui_kit/use_text.ts';
import { cv_icons } from '../cv_types.ts';
import { action_delete_private_variables_data } from './cloud_manager_state.ts';

/**
 * Shown instead of the question when there is nothing to clear, so its one button only closes it.
 */
const no_player_data: ConfirmDialogSetting = {
  title: 'cloud_manager/no_player_data/title',
  tip: 'cloud_manager/no_player_data/content',
  btn_mid: { text: 'cloud_variable/get_it', type: 'primary', callback: close_confirm },
};

function ask_to_clear() {
  // The id is taken when the question opens, so the deletion hits the work that was asked about,
  // even if the selection changes before the answer.
  const { selected_project_id, work_info } = app_store.get_state().cloud_manager_state;
  function clear() {
    // Returns before `close_confirm`, so the question stays open and can be answered again once
    // the connection is back.
    if (!is_online()) return show_error_toast('bad_network_notice');
    // Does not wait for the deletion: the question closes at once, and the numbers change when the
    // answer arrives.
    app_store.dispatch(action_delete_private_variables_data(selected_project_id));
    return close_confirm();
  }
  const question: ConfirmDialogSetting = {
    title: 'cloud_manager/confirm/delete_title',
    tip: 'cloud_manager/confirm/delete_tip',
    btn_left: { text: 'cloud_variable/cancel', callback: close_confirm },
    btn_right: { text: 'cloud_manager/cleardata', type: 'danger', callback: clear },
  };
  // Either count is enough to ask. With both at zero, or with no details loaded, the notice is
  // shown.
  const has_player_data = work_info?.n_players || work_info?.total_private_variables;
  show_confirm(has_player_data ? question : no_player_data);
}

/** The cloud data of one work, by kind. */
export function SelectedWork() {
  const info = useAppSelector((state) => state.cloud_manager_state.work_info);
  const text = useText();
  const players = info?.n_players ?? 0;
  // `size_of_one` is the capacity that one item takes. A private variable counts once for itself
  // and once for each player with a stored value: 3 variables and 4 players make 3 * (1 + 4) = 15.
  // A list counts as `LIST_SIZE`, however much it holds. `as const` keeps the literal types, so
  // `kind` can index the details and `type` the icons.
  const kinds = [
    { kind: 'n_public_variables', type: 'public', label: 'public_cv_capacity', size_of_one: 1 },
    { kind: 'n_private_variables', type: 'private', label: 'private_cv_capacity', size_of_one: 1 + players },
    { kind: 'n_public_lists', type: 'public_list', label: 'public_list_capacity', size_of_one: LIST_SIZE },
  ] as const;
  return (
    <section className="cloud-work">
      <header>
        <div>
          <h3>{info?.name ?? '--'}</h3>
          {text('cloud_manager/data_sum')}: {info?.n_variables ?? 0}
        </div>
        <LegacyButton
          type="primary-outline"
          height={32}
          padding="0 12px"
          disable={!info}
          data_report="云服务-清空"
          on_click={ask_to_clear}
        >
          <Icon id="#iconqinglix" size={16} />
          {text('cloud_manager/cleardata')}
        </LegacyButton>
      </header>
      {kinds.map(({ kind, type, label, size_of_one }) => (
        <div key={kind} className={`cloud-kind ${kind}`}>
          <Icon id={cv_icons[type]} size={85} />
          <div>
            <h4>{text(`cloud_manager/${kind}`)}</h4>
            <p>
              {text('cloud_manager/quantity', { space: '' })}: {info?.[kind] ?? 0}
            </p>
            <p>
              {text(`cloud_manager/${label}`)}: {(info?.[kind] ?? 0) * size_of_one}
              {type === 'private' && ` (${text('cloud_manager/private_cv_capacity/n_players')}: ${players})`}
            </p>
          </div>
        </div>
      ))}
    </section>
  );
}
