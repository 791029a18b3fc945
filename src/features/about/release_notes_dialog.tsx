import './about_dialogs.css';
import { useEffect } from 'react';
import { useDispatch } from 'react-redux';
import { APPLICATION_VERSION } from '#app/config/application.ts';
import { get_client_config } from '#app/config/client_config.ts';
import { is_desktop_offline_mode } from '#app/desktop/desktop_bridge.ts';
import { close_dialog } from '#app/store/dialog_state.ts';
import { open_url } from '#app/utils/navigation.ts';
import { action_fetch_tpx_by_url } from '#files/load/project_fetch_actions.ts';
import { after_unsaved_question } from '#files/save/after_unsaved_question.ts';
import cheering from '#ui_kit/mascot/velmora_cheer.svg';
import { DialogActions, DialogFrame, Icon } from '#ui_kit/ui_kit_index.ts';
import { useText } from '#ui_kit/use_text.ts';
import { mark_release_notes_seen } from './release_notes_marker.ts';

/** What this release brings: messages and their icons. */
const NEWS = { search: '#iconicon-search', code: '#iconicon_hanshu', images: '#iconicon_tupianshangchuan' };

export function ReleaseNotesDialogComponent({ type }: { type: string }) {
  const dispatch = useDispatch();
  const text = useText();
  const { release, sample } = get_client_config().about_links;
  useEffect(() => void mark_release_notes_seen(), []);
  const close = () => dispatch(close_dialog({ dialog_type: type }));
  const open_sample = () => {
    close();
    after_unsaved_question(() => dispatch(action_fetch_tpx_by_url({ url: sample })));
  };
  return (
    <DialogFrame
      class_name="release_notes"
      image={<img src={cheering} alt="" />}
      title={text('about_dialog/latest_title', { version: APPLICATION_VERSION })}
      close_btn
      on_request_close={close}
    >
      <ul>
        {Object.entries(NEWS).map(([name, icon]) => (
          <li key={name}>
            <Icon id={icon} size={20} />
            {text(`release_notes/${name}`)}
          </li>
        ))}
      </ul>
      {!is_desktop_offline_mode() && (
        <DialogActions
          back={{ label: text('about_dialog/click_for_info'), on_click: () => open_url(release) }}
          action={{ label: text('release_notes/open_sample'), on_click: open_sample }}
        />
      )}
    </DialogFrame>
  );
}
