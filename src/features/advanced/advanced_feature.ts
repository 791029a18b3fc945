import { block_definitions } from '#blocks/definitions/block_definitions.ts';
import { block_images } from '#blocks/definitions/block_images.ts';
import { flyout_help_texts } from '#blocks/engine/flyout_help_texts.ts';
import { added_converters } from '#blocks/generators/added_converters.ts';
import { categories } from '#blocks/toolbox/categories.ts';
import { lab_extension_items } from '#blocks/toolbox/lab_cards.ts';
import { advanced_blocks } from './advanced_blocks.ts';
import { advanced_category, advanced_help } from './advanced_category.ts';
import advanced from './block_images/advanced.svg?inline';

export function install_advanced() {
  block_images.add({ BLOCK_ADVANCED_ICON: advanced });
  block_definitions.add(advanced_blocks);
  categories.add(advanced_category);
  added_converters.add({ advanced: async () => (await import('./advanced_converters.ts')).advanced_converters });
  flyout_help_texts.add(advanced_help);
  lab_extension_items.add({ advanced: { image: '#icongaojigongju', report_name: '高级工具' } });
}
