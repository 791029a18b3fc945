import type { Category } from '#blocks/toolbox/category.ts';

declare module '#document/project_document.ts' {
  interface ToolboxSwitches {
    fenn: boolean;
  }
}

export const fenn_category: Record<string, Category> = {
  fenn: {
    report: '鹈鹕',
    message: 'fenn_toolbox',
    colour: 'PROCEDURES_HUE',
    icon: 'iconicon_tihu1',
    flyout: 'FENN',
    shown_by: 'fenn',
    place: 130,
    help_page: 'vwm7f9',
    has_large_images: true,
    not_shareable: true,
    online_only: true,
    blocks: [['fenn_block_set', 'fenn_block_get']],
  },
};

export const fenn_help = {
  fenn_block_set: '运行鹈鹕编辑器中定义的函数',
  fenn_block_get: '运行鹈鹕编辑器中定义的函数，并得到返回的值',
};
