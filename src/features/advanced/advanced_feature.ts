import { flyout_help_texts } from '#blocks/engine/flyout_help_texts.ts';
import { categories } from '#blocks/toolbox/categories.ts';
import { lab_extension_items } from '#blocks/toolbox/lab_cards.ts';
import { advanced_category, advanced_help } from './advanced_category.ts';

export function install_advanced() {
  categories.add(advanced_category);
  flyout_help_texts.add(advanced_help);
  lab_extension_items.add({ advanced: { image: '#icongaojigongju', report_name: '高级工具' } });
}
