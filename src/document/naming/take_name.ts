import { app_store } from '#app/store/app_store.ts';
import { show_toast } from '#app/store/toast_state.ts';
import { check_name } from './name_rules.ts';

/** What was typed, as far as it may be a name; tells the user what was wrong with it. */
export function take_name(typed: string, old_name: string) {
  const { name, notice_content, type } = check_name(typed, old_name);
  if (notice_content) app_store.dispatch(show_toast({ content: notice_content, type }));
  return name;
}
