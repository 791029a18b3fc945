import { block_definitions } from '#blocks/definitions/block_definitions.ts';
import { flyout_panels } from '#blocks/toolbox/flyout_panels.ts';
import { lab_extensions } from '#blocks/toolbox/lab_cards.ts';
import { extensions } from '#document/extensions/extension_loader.ts';
import { function_groups } from '#runtime/functions/function_groups.ts';
import { fenn_blocks } from './fenn_blocks.ts';

async function start() {
  function_groups.add({ fenn: (await import('./fenn_functions.ts')).fenn_domain_functions });
}

export function install_fenn() {
  block_definitions.add(fenn_blocks);
  extensions.add({ fenn: { switches: ['fenn'], start } });
  lab_extensions.add({ fenn: {} });
  const load = async () => (await import('./fenn_panel.tsx')).FennPanelComponent;
  flyout_panels.add({ fenn_widget: { category: 'fenn', shown_by: 'fenn', load } });
}
