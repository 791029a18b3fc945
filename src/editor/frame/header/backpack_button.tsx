import { has_user } from '#app/ask_to_sign_in.ts';
import { report_bag_access } from '#app/reports/analytics.ts';
import { app_store } from '#app/store/app_store.ts';
import { show_dialog } from '#app/store/dialog_state.ts';
import { stop_running } from '#editor/frame/stop_running.ts';
import { Icon, LegacyButton } from '#ui_kit/ui_kit_index.ts';
import { useText } from '#ui_kit/use_text.ts';

/** The backpack goes with the user from one project to the next. */
async function open_backpack() {
  stop_running();
  report_bag_access('顶部栏打开背包');
  if (await has_user()) app_store.dispatch(show_dialog({ dialog_type: 'backpack' }));
}

type BackpackButtonProps = {
  /** Its name would lie over an open menu. */
  is_menu_open: boolean;
};

export function BackpackButton({ is_menu_open }: BackpackButtonProps) {
  const text = useText();
  return (
    <LegacyButton
      type="light-header"
      width={64}
      height={52}
      aria-label={text('header/backpack')}
      tooltip={is_menu_open ? undefined : 'header/backpack'}
      data_report="背包-入口"
      on_click={open_backpack}
    >
      <Icon id="#iconbar_icon_bag" size={26} />
    </LegacyButton>
  );
}
