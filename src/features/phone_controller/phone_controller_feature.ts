import { app_store } from '#app/store/app_store.ts';
import { show_dialog } from '#app/store/dialog_state.ts';
import { block_definitions } from '#blocks/definitions/block_definitions.ts';
import { block_images } from '#blocks/definitions/block_images.ts';
import { flyout_help_texts } from '#blocks/engine/flyout_help_texts.ts';
import { added_converters } from '#blocks/generators/added_converters.ts';
import { categories } from '#blocks/toolbox/categories.ts';
import { flyout_panels } from '#blocks/toolbox/flyout_panels.ts';
import { lab_extension_items } from '#blocks/toolbox/lab_cards.ts';
import { extensions } from '#document/extensions/extension_loader.ts';
import { is_history_preview } from '#features/cloud/history/history_page_bridge.ts';
import { function_groups } from '#runtime/functions/function_groups.ts';
import { dialogs } from '#ui_kit/dialogs/dialogs.ts';
import phone_controller from './block_images/phone_controller.svg?inline';
import phone_shake from './block_images/phone_shake.svg?inline';
import phone_tilt from './block_images/phone_tilt.svg?inline';
import { MobileControlWidget } from './mobile_control_widget.tsx';
import { mobile_control_blocks } from './phone_blocks.ts';
import { phone_category, phone_help } from './phone_category.ts';
import { create_mobile_domain_functions } from './phone_functions.ts';

/** The lab has closed by then. */
const PAIRING_DELAY = 500;

const load = () => import('./start_mobile_control.ts');

async function start() {
  // A preview would take the phones away from the editor around it.
  if (!is_history_preview()) await (await load()).start_mobile_control();
}

const stop = () => void load().then(({ stop_mobile_control }) => stop_mobile_control());

const open_pairing = () => app_store.dispatch(show_dialog({ dialog_type: 'mobile_control' }));

export function install_phone_controller() {
  block_images.add({
    BLOCK_MOBILE_CONTROL_HEAD: phone_controller,
    BLOCK_MOBILE_SLOPE_HEAD: phone_tilt,
    BLOCK_MOBILE_SHAKE_HEAD: phone_shake,
  });
  categories.add(phone_category);
  added_converters.add({ phone_controller: async () => (await import('./phone_converters.ts')).phone_converters });
  flyout_help_texts.add(phone_help);
  block_definitions.add(mobile_control_blocks);
  function_groups.add({ phones: create_mobile_domain_functions });
  extensions.add({ mobile_control: { switches: ['mobile_control'], start, stop } });
  flyout_panels.add({ mobile_control_widget: { category: 'mobile_control', Panel: MobileControlWidget } });
  lab_extension_items.add({
    mobile_control: {
      image: '#iconicn_controler',
      report_name: 'mobile_control',
      report_label: '虚拟手柄',
      is_new: true,
      on_added: () => void setTimeout(open_pairing, PAIRING_DELAY),
    },
  });
  dialogs.add({
    mobile_control: { load: async () => (await import('./pairing/pairing_dialog.tsx')).MobileControlDialogComponent },
  });
}
