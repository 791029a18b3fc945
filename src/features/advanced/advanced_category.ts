import type { Category } from '#blocks/toolbox/category.ts';

declare module '#document/project_document.ts' {
  interface ToolboxSwitches {
    advanced: boolean;
  }
}

export const advanced_category: Record<string, Category> = {
  advanced: {
    report: '工具',
    message: 'advanced',
    colour: 'ADVANCED_HUE',
    icon: 'iconicon_gongju',
    flyout: 'ADVANCED',
    shown_by: 'advanced',
    place: 70,
    help_page: 'kktbkw',
    blocks: [['warp'], ['get_running_device', 'check_running_device']],
  },
};

export const advanced_help = {
  warp: '一次性执行完内部的指令，中间的过程不会显示出来',
  get_running_device: '获取正在运行作品的设备',
  check_running_device: '布尔类积木，判断作品是否在指定的设备上运行',
};
