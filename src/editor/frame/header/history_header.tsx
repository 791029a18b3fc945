import './header_bar.css';
import { HistoryMessageType, post_history_message } from '#features/cloud/history/history_page_bridge.ts';
import { Icon, LegacyButton } from '#ui_kit/ui_kit_index.ts';
import { useText } from '#ui_kit/use_text.ts';

/** Stands in place of the header bar in the editor that previews a version. */
export function HistoryHeader() {
  const text = useText();
  return (
    <header id="tavlon_header" className="of-history">
      <LegacyButton
        type="light-header"
        height={52}
        padding="0 16px 0 12px"
        on_click={() => post_history_message(HistoryMessageType.CLOSE_HISTORY)}
      >
        <Icon id="#iconicn-back" size={28} margin="0 8px 0 0" />
        {text('restore_history_version/back')}
      </LegacyButton>
    </header>
  );
}
