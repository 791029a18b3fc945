import { flyout_help_texts } from '#blocks/engine/flyout_help_texts.ts';
import { added_converters } from '#blocks/generators/added_converters.ts';
import { categories } from '#blocks/toolbox/categories.ts';
import { connect_editor_parts } from '#document/editor_parts.ts';
import { extensions } from '#document/extensions/extension_loader.ts';
import { dialogs } from '#ui_kit/dialogs/dialogs.ts';
import { hardware_categories, hardware_help } from './hardware_categories.ts';

export function install_hardware() {
  categories.add(hardware_categories);
  flyout_help_texts.add(hardware_help);
  extensions.add({
    hardware: {
      switches: ['block_hardware_arduino', 'block_hardware_weeemake', 'block_hardware_microbit'],
      start: async () => (await import('./init_hardware.ts')).init_hardware(),
    },
  });
  added_converters.add({ hardware: async () => (await import('./hardware_converters.ts')).hardware_converters });
  dialogs.add({
    download_hardware: {
      load: async () => (await import('./dialogs/download_dialog.tsx')).DownloadHardwareDialogComponent,
    },
  });
  connect_editor_parts({
    switch_hardware_by_block_set: (name) =>
      void import('./project_board.ts').then(({ follow_switches }) => follow_switches({ [name]: true })),
  });
}
