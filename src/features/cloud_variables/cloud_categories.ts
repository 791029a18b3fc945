/*
 * Describes the two toolbox categories for cloud variables and cloud lists, and gives the help
 * text of their blocks. The categories and the texts refer to blocks by id, and each category is
 * tied to a project switch of the same name. Everything here is plain data that takes effect when
 * the feature's install function registers it.
 */
import type { Category } from '#blocks/toolbox/category.ts';

/**
 * Merges two switches into the document's own type, so code that reads a project's toolbox
 * switches can use them with type checking.
 */
declare module '#document/project_document.ts' {
  interface ToolboxSwitches {
    cloud_variable: boolean;
    cloud_list: boolean;
  }
}

/**
 * The value of shown_by must be one of the switches declared above. The inner arrays of blocks are
 * groups, and their order is the order given to the toolbox. An id listed here needs a block
 * definition and a converter under the same key.
 */
export const cloud_categories: Record<string, Category> = {
  cloud_variable: {
    report: '云变量',
    message: 'cloud_variable',
    colour: 'CLOUD_HUE',
    icon: 'iconicon_yunbianliang',
    flyout: 'CLOUD_VARIABLE',
    shown_by: 'cloud_variable',
    place: 50,
    help_page: 'xecn6w',
    has_large_images: true,
    online_only: true,
    blocks: [
      ['cloud_variables_get', 'cloud_variables_set', 'change_cloud_variable', 'show_hide_cloud_variable'],
      ['show_ranking', 'hide_ranking', 'is_ranking_show_hide'],
      ['username_get', 'user_id_get', 'connected_users_get'],
    ],
  },
  cloud_list: {
    report: '云列表',
    message: 'cloud_list',
    colour: 'CLOUD_HUE',
    icon: 'iconicon_yunliebiao',
    flyout: 'CLOUD_LIST',
    shown_by: 'cloud_list',
    place: 60,
    help_page: 'tag5ip',
    has_large_images: true,
    online_only: true,
    blocks: [
      ['cloud_lists_append', 'cloud_lists_insert_value', 'cloud_lists_delete', 'cloud_lists_replace'],
      [
        'cloud_lists_get_value',
        'cloud_lists_length',
        'cloud_lists_index_of',
        'cloud_lists_is_exist',
        'show_hide_cloud_list',
      ],
    ],
  },
};

/**
 * Keyed by block id. The first text explains the difference that matters to users: a public
 * variable is shared by all players, while a private one has a separate value for each player.
 */
export const cloud_help = {
  cloud_variables_get: '获取云变量的值：公有云变量由所有玩家共用，私有云变量每个玩家各有一个值',
  cloud_variables_set: '将云变量设为指定的值',
  change_cloud_variable: '让云变量增加或减少指定的值',
  show_hide_cloud_variable: '在舞台上显示或隐藏云变量',
  show_ranking: '显示按云变量的值排列的排行榜',
  hide_ranking: '隐藏排行榜',
  is_ranking_show_hide: '布尔类积木，判断排行榜是否正在显示',
  username_get: '获取当前玩家的昵称',
  user_id_get: '获取当前玩家的编号',
  connected_users_get: '获取正在玩这个作品的人数',
  cloud_lists_append: '将一个值添加到云列表的末尾或开头',
  cloud_lists_insert_value: '将一个值插入到云列表的指定位置',
  cloud_lists_delete: '删除云列表中指定位置的一项，或者删除全部',
  cloud_lists_replace: '将云列表中指定位置的一项替换为新的值',
  cloud_lists_get_value: '获取云列表中指定位置的一项',
  cloud_lists_length: '获取云列表的项数',
  cloud_lists_index_of: '获取一个值在云列表中第一次出现的位置',
  cloud_lists_is_exist: '布尔类积木，判断云列表中是否有指定的值',
  show_hide_cloud_list: '在舞台上显示或隐藏云列表',
};
