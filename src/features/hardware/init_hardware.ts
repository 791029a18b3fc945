import { on_action } from '#app/store/on_action.ts';
import { block_definitions } from '#blocks/definitions/block_definitions.ts';
import { lab_hardware_items } from '#blocks/toolbox/lab_cards.ts';
import { add_toolbox_step } from '#blocks/toolbox/toolbox_builder.ts';
import { get_toolbox_manager } from '#blocks/toolbox/toolbox_manager.ts';
import { action_update_toolbox_state } from '#blocks/toolbox/toolbox_state.ts';
import { project_doc_ops } from '#document/edit/project_doc_ops.ts';
import type { ProjectDocument } from '#document/project_document.ts';
import { project_hooks } from '#document/project_hooks.ts';
import { Plyk } from '#plyk';
import { run_hooks } from '#runtime/control/run_hooks.ts';
import { function_groups } from '#runtime/functions/function_groups.ts';
import { dialogs } from '#ui_kit/dialogs/dialogs.ts';
import { arduino_functions } from './arduino/arduino_functions.ts';
import { MINIMUM_AGENT_VERSION } from './assistant/port_scan.ts';
import { install_board_icons } from './block_icons.ts';
import { add_status_label, open_connect_dialog } from './board_category.ts';
import { ConnectHardwareDialogComponent } from './dialogs/connect_dialog.tsx';
import { hardware_blocks } from './hardware_blocks.ts';
import { device_type_ids, hardware_device_table } from './hardware_device_table.ts';
import type { DeviceTypeId } from './hardware_state.ts';
import { register_microbit_actions } from './microbit/microbit_actions.ts';
import { microbit_functions } from './microbit/microbit_functions.ts';
import {
  add_hardware_device,
  find_board_of,
  follow_switches,
  get_current_hardware,
  remove_hardware_device,
  reset_hardware_device,
} from './project_board.ts';
import { create_note_field, HardwareMidiKeyboardPanel } from './weeemake/note_keyboard.tsx';
import { weeemake_functions } from './weeemake/weeemake_functions.ts';

function choose_board({ theatre, toolbox }: ProjectDocument) {
  const entities = { ...theatre.scenes, ...theatre.actors };
  const type_id = find_board_of(get_toolbox_manager().get_toolbox_state_from_entity(entities, 'tpx', toolbox));
  if (type_id) add_hardware_device(type_id);
  else remove_hardware_device();
}

function add_from_lab(type_id: DeviceTypeId) {
  add_hardware_device(type_id);
  project_doc_ops.toolbox.set_toolbox_state({ [hardware_device_table[type_id].set_blocks]: true });
  open_connect_dialog();
}

const hardware_sagas = () => on_action(action_update_toolbox_state, follow_switches);

/** Once for the page, when a project or the lab first needs a board. */
export function init_hardware() {
  Plyk.registry.register_maker('field_hardware_note', create_note_field);
  install_board_icons();
  block_definitions.add(hardware_blocks);
  function_groups.add({
    arduino: () => arduino_functions(get_current_hardware),
    weeemake: () => weeemake_functions(get_current_hardware),
    microbit: ({ vorn }) => ({ ...microbit_functions(get_current_hardware), ...register_microbit_actions(vorn) }),
  });
  for (const type_id of device_type_ids) {
    const { img: image, category, report_name, report_label } = hardware_device_table[type_id];
    lab_hardware_items.add({
      [type_id]: {
        image,
        category,
        help_url: 'is86x5',
        report_name,
        report_label,
        add: () => add_from_lab(type_id),
        is_added: ({ hardware_state }) => hardware_state.device_type_id === type_id,
      },
    });
  }
  dialogs.add({
    connect_hardware: { ready: ConnectHardwareDialogComponent },
    hardware_midi: { ready: HardwareMidiKeyboardPanel },
  });
  add_toolbox_step(add_status_label);
  run_hooks.add({ hardware: { stop: reset_hardware_device } });
  project_hooks.add({ hardware: { open: choose_board } });
  hardware_sagas();
  // Tools beside the page ask for them.
  Object.assign(globalThis, {
    VELMORA_HARDWARE_VERSION: '0.7.0',
    VELMORAHARDWARE_HARDWARE_API_VERSION: '0.4.0-41',
    MINIMUM_AGENT_VERSION,
  });
}
