import { app_store } from '#app/store/app_store.ts';
import { show_toast } from '#app/store/toast_state.ts';
import { check_name } from './name_rules.ts';

/** What was typed, as far as it may be a name; tells the user what was wrong with it. */
export function take_name(typed: string, old_name: string) {
  const { name, notice_content, type } = check_name(typed, old_name);
  if (notice_content) app_store.dispatch(show_toast({ content: notice_content, type }));
  return name;
}

/**
 * Gives a thing the name typed, as far as it may be one, and returns the name that it has then. `unique_name` makes a name
 * free, but for the one that goes.
 */
export function rename(
  thing: { name: string } | undefined,
  typed: string,
  unique_name: (name: string, exclude: string) => string,
  write: (name: string) => void,
) {
  if (!thing || typed === thing.name) return thing?.name;
  const taken = take_name(typed, thing.name);
  if (taken === thing.name) return taken;
  const name = unique_name(taken, thing.name);
  write(name);
  return name;
}
