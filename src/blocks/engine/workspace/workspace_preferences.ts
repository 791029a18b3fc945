/** How the child wants the block area to be. Kept by the page from one start to the next. */
import { page_storage } from '#app/utils/page_storage.ts';
import {
  fill_docked_flyout,
  get_toolbox,
  hide_toolbox_chaff,
  is_flyout_auto_close_setting_on,
} from '#blocks/toolbox/toolbox_builder.ts';
import { fit_scripts_to_view } from './fit_scripts.ts';

const AUTO_CLOSE_RADIUS = 12;

/** Lets the flyout close after a block is taken, or stand beside the workspace. `persist` remembers it. */
export function set_flyout_auto_close(on: boolean, persist = true) {
  const toolbox = get_toolbox();
  if (!toolbox) return;
  toolbox.flyout.corner_radius = on ? AUTO_CLOSE_RADIUS : 0;
  toolbox.flyout.is_auto_close = on;
  if (on) hide_toolbox_chaff();
  else fill_docked_flyout();
  if (!persist) return;
  page_storage.set('is_flyout_auto_close', String(on));
  fit_scripts_to_view();
}

export const apply_flyout_auto_close_setting = () => set_flyout_auto_close(is_flyout_auto_close_setting_on(), false);

const NOTCH = 'is_tavlon_block_with_notch';

export const is_block_notch_on = () => page_storage.get(NOTCH) === 'true';
export const store_block_notch_setting = (on: boolean) => page_storage.set(NOTCH, String(on));
