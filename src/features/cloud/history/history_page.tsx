import './history_page.css';
import { useEffect } from 'react';
import { get_client_config } from '#app/config/client_config.ts';
import { app_store, useAppSelector } from '#app/store/app_store.ts';
import { hide_toast, remove_toast, show_toast } from '#app/store/toast_state.ts';
import { CollRole } from '#coll';
import { useText } from '#ui_kit/use_text.ts';
import { action_show_restore_history_page } from '../restore_history_list_state.ts';
import { HistoryMessageType, PREVIEW_FRAME_NAME } from './history_page_bridge.ts';
import { HistoryVersionList, version_url } from './history_version_list.tsx';
import { restore_history_version } from './history_version_restore.ts';

const NOTICE = 'history_page/toast/notice';

/** A page that is a file can show no second editor of its own. */
const get_iframe_src = () =>
  location.protocol === 'file:' ? get_client_config().tavlon4 : location.origin + location.pathname;

/** Gives the function that stops listening. */
function listen_history_messages() {
  const senders = [location.origin, new URL(get_iframe_src()).origin, ...get_client_config().iframe_white_list];
  const restoring = new Set<string>();
  async function on_message({ data, origin, source }: MessageEvent) {
    if (!senders.includes(origin)) return;
    if (data?.type === HistoryMessageType.CLOSE_HISTORY) app_store.dispatch(action_show_restore_history_page(false));
    else if (data?.type === HistoryMessageType.SHOW_PREVENT_SAVE_TOAST)
      app_store.dispatch(show_toast({ content: 'restore_history_version/prevent_edit', type: 'notice' }));
    else if (
      data?.type === HistoryMessageType.RESTORE_HISTORY &&
      source === window &&
      !restoring.has(data.content.code)
    ) {
      restoring.add(data.content.code);
      await restore_history_version(data.content);
      restoring.delete(data.content.code);
    }
  }
  window.addEventListener('message', on_message);
  return () => window.removeEventListener('message', on_message);
}

function show_notice() {
  const is_author = app_store.get_state().project_state.role === CollRole.Author;
  const content = `restore_history_version/${is_author ? 'no_save' : 'read_only'}`;
  const btn = { text: 'restore_history_version/ok', on_click: (close: () => void) => close() };
  // That of the last opening may still be on its way out.
  app_store.dispatch(remove_toast(NOTICE));
  app_store.dispatch(show_toast({ id: NOTICE, content, type: 'notice', timeout: false, btn }));
  return () => void app_store.dispatch(hide_toast(NOTICE));
}

/** The saved versions of the open work, beside a second editor that shows the selected one. */
export function HistoryPage() {
  const code = useAppSelector((state) => state.restore_history_list_state.code);
  const title = useText()('header/restore_project_history');
  useEffect(listen_history_messages, []);
  useEffect(show_notice, []);
  return (
    <section className="history-page" aria-label={title}>
      {code && <iframe key={code} name={PREVIEW_FRAME_NAME} title={title} src={version_url(get_iframe_src(), code)} />}
      <HistoryVersionList />
    </section>
  );
}
