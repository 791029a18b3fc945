import { block_definitions } from '#blocks/definitions/block_definitions.ts';
import { block_images } from '#blocks/definitions/block_images.ts';
import { flyout_help_texts } from '#blocks/engine/flyout_help_texts.ts';
import { added_converters } from '#blocks/generators/added_converters.ts';
import { categories } from '#blocks/toolbox/categories.ts';
import { flyout_panels } from '#blocks/toolbox/flyout_panels.ts';
import { lab_extension_items } from '#blocks/toolbox/lab_cards.ts';
import { extensions } from '#document/extensions/extension_loader.ts';
import { function_groups } from '#runtime/functions/function_groups.ts';
import feather_head from './block_images/feather_head.svg?inline';
import { fenn_blocks } from './fenn_blocks.ts';
import { fenn_category, fenn_help } from './fenn_category.ts';

async function start() {
  function_groups.add({ fenn: (await import('./fenn_functions.ts')).fenn_domain_functions });
}

export function install_fenn() {
  block_images.add({ BLOCK_NOLVO_HEAD: feather_head });
  categories.add(fenn_category);
  added_converters.add({ fenn: async () => (await import('./fenn_converters.ts')).fenn_converters });
  flyout_help_texts.add(fenn_help);
  block_definitions.add(fenn_blocks);
  extensions.add({ fenn: { switches: ['fenn'], start } });
  lab_extension_items.add({ fenn: { image: '#icontihu', report_name: '鹈鹕函数', report_label: '鹈鹕' } });
  const load = async () => (await import('./fenn_panel.tsx')).FennPanelComponent;
  flyout_panels.add({ fenn_widget: { category: 'fenn', shown_by: 'fenn', load } });
}
