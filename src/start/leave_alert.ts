import { is_desktop_app } from '#app/desktop/desktop_bridge.ts';
import { app_store } from '#app/store/app_store.ts';
import { finish_typing } from '#app/utils/finish_typing.ts';
import { is_history_preview } from '#features/cloud/history/history_page_bridge.ts';
import { is_unsave_tpx } from '#files/save/saved_mark.ts';
import { has_draft } from '#ui_kit/drafts.ts';

/** A browser asks before it leaves a page with changes that nobody has saved. The desktop window has a question of its own. */
export function install_leave_alert() {
  const is_on = () => app_store.get_state().common_state.ui_cfg?.leave_alert;
  if (!is_on() || is_desktop_app() || is_history_preview()) return;
  const would_lose_work = () => is_on() && (is_unsave_tpx() || has_draft());
  const ask = (event: BeforeUnloadEvent) => {
    finish_typing();
    if (would_lose_work()) event.preventDefault();
  };
  window.addEventListener('beforeunload', ask, true);

  // Short of memory, Chromium discards hidden tabs and asks nobody. It spares those in which a text was edited, but takes no
  // notice of blocks and sprites. In a frame the edit leaves the user's cursor and undo steps alone.
  const { title } = document;
  const frame = document.createElement('iframe');
  frame.style.position = 'fixed';
  document.addEventListener('visibilitychange', () => {
    const is_kept = document.hidden && would_lose_work();
    document.title = is_kept ? `● ${title}` : title;
    if (!is_kept) return frame.remove();
    document.body.append(frame);
    const text = frame.contentDocument;
    // In a page that is being closed, no frame loads.
    if (!text) return;
    text.designMode = 'on';
    text.getSelection()?.selectAllChildren(text.body);
    text.execCommand('insertText', false, '●');
  });
}
