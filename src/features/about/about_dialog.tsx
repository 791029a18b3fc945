import './about_dialogs.css';
import { useEffect, useState } from 'react';
import { useDispatch } from 'react-redux';
import { APPLICATION_VERSION } from '#app/config/application.ts';
import { get_client_config } from '#app/config/client_config.ts';
import { fetch_update_info, is_newer_version, type UpdateInfo } from '#app/config/updates.ts';
import { is_desktop_app, is_desktop_offline_mode } from '#app/desktop/desktop_bridge.ts';
import { close_dialog, show_dialog } from '#app/store/dialog_state.ts';
import { open_url } from '#app/utils/navigation.ts';
import cheering from '#ui_kit/mascot/velmora_cheer.svg';
import { DialogFrame, Icon, LegacyButton } from '#ui_kit/ui_kit_index.ts';
import { useText } from '#ui_kit/use_text.ts';
import { OutsideLink } from './outside_link.tsx';

/** Each feature's message, and its page among the configured links. */
const version_history = [
  ['optimize_block_mechanism', 'blocks'],
  ['search_block_and_blockly_toolbox', 'editing'],
  ['magnetic_block', 'editing'],
  ['auto_save_and_history_version', 'editing'],
  ['new_painting_board', 'painter'],
  ['theme', 'look'],
] as const;

/** What the maker says of the newest desktop application; nothing in a browser, offline, or without an answer. */
function useUpdateInfo() {
  const [info, set_info] = useState<UpdateInfo>();
  useEffect(() => {
    if (is_desktop_app() && !is_desktop_offline_mode()) fetch_update_info().then(set_info, () => {});
  }, []);
  return info;
}

export function AboutDialogComponent({ type }: { type: string }) {
  const dispatch = useDispatch();
  const translate = useText();
  const text = (name: string, version = '') => translate(`about_dialog/${name}`, { version });
  const links = get_client_config().about_links;
  const info = useUpdateInfo();
  const update = info && is_newer_version(info.new_version, APPLICATION_VERSION) ? info : undefined;
  const [is_unfolded, set_unfolded] = useState(false);
  const close = () => dispatch(close_dialog({ dialog_type: type }));
  const show_release_notes = () => {
    close();
    dispatch(show_dialog({ dialog_type: 'release_notes' }));
  };
  return (
    <DialogFrame class_name="about-dialog" close_btn on_request_close={close}>
      <aside>
        <img src={cheering} alt="" />
        <Icon id="#iconLOGO" size={132} />
        <small>Version.{APPLICATION_VERSION}</small>
      </aside>
      <section>
        {info ? (
          <>
            <h2>{update ? text('client_new_version', `v${update.new_version}`) : text('client_latest_version')}</h2>
            <p>{text('client_current_version', `v${APPLICATION_VERSION}`)}</p>
          </>
        ) : (
          <>
            <h2>{text('latest_title', APPLICATION_VERSION)}</h2>
            <p>
              {text('latest_notes')}{' '}
              <button type="button" className="text-link" onClick={show_release_notes}>
                {text('click_for_info')}
              </button>
            </p>
          </>
        )}
        {update?.feature?.map((feature) => (
          <p key={feature}>{feature}</p>
        ))}
        {update?.details_url && <OutsideLink text="about_dialog/client_click_for_details" url={update.details_url} />}
        <h3>
          {update ? (
            <button type="button" aria-expanded={is_unfolded} onClick={() => set_unfolded(!is_unfolded)}>
              {text('tavlon_4.0_feature_title')}
              <Icon id={is_unfolded ? '#iconshangla' : '#iconxiala'} size={16} />
            </button>
          ) : (
            text('tavlon_4.0_feature_title')
          )}
        </h3>
        {(!update || is_unfolded) && (
          <ul>
            {version_history.map(([name, page]) => (
              <li key={name}>
                {text(name)} <OutsideLink text="about_dialog/view" url={links[page]} />
              </li>
            ))}
          </ul>
        )}
        <footer>
          {update ? (
            <LegacyButton
              type="primary"
              width={100}
              height={36}
              data_report="关于tavlon-立即更新"
              on_click={() => open_url(update.update_url)}
            >
              {translate('update_dialog/update_now')}
            </LegacyButton>
          ) : (
            <>
              {text('history_feature_title')} <OutsideLink text="about_dialog/view" url={links.past_features} />
            </>
          )}
        </footer>
      </section>
    </DialogFrame>
  );
}
