import { app_store } from '#app/store/app_store.ts';
import { show_toast } from '#app/store/toast_state.ts';
import { interrupt_typing } from '#app/utils/finish_typing.ts';
import { has_draft } from '#ui_kit/drafts.ts';
import { save_project } from './save_project.ts';

/** Ctrl+S, with which a browser would save its page. A dialog's work is not in the project yet: it has to be closed first. */
export function save_by_hotkey(event: KeyboardEvent) {
  if (!(event.ctrlKey || event.metaKey) || event.shiftKey || event.altKey || event.key.toLowerCase() !== 's') return;
  event.preventDefault();
  if (event.repeat) return;
  if (document.querySelector('[aria-modal=true]')) {
    if (has_draft()) app_store.dispatch(show_toast({ content: 'draft/title' }));
    return;
  }
  // Blocks take every letter as it is typed.
  if (!document.activeElement?.closest('.blocklyWidgetDiv')) void interrupt_typing();
  void save_project();
}
