/** The records of the material library, and the numbers by which its lists are named and paged. */

export const LIBRARY_PAGE_SIZE = 40;
export const MALL_PAGE_SIZE = 20;
/** Counts lesson points, not their materials. */
export const LESSON_PAGE_SIZE = 4;
export const THEME_PAGE_SIZE = 15;
export const MALL_REFETCH_CHUNK = 200;
export const GROUP_NAME_MAX_LENGTH = 20;
export const MAX_MATERIAL_GROUPS = 100;
export const MATERIAL_UPLOAD_MAX_BYTES = 5_242_880;
export const PAINTER_FRAME_LIMIT = 10;

/** The category number of the user's group at this index. It is its own inverse. */
export const group_category = (index: number) => -1 - index;
export const is_group_category = (category: number | undefined): category is number =>
  category !== undefined && category < 0;

/** The only group of the desktop's offline mode. */
export const OFFLINE_UPLOADS_CATEGORY = group_category(0);
/** A new group comes right after the default one. */
export const NEW_GROUP_CATEGORY = group_category(1);

/** By `LibraryCategory`. */
export const MATERIAL_TYPES = ['ROLE', 'BACKGROUND', 'AUDIO'] as const;
export type MaterialType = (typeof MATERIAL_TYPES)[number];

/** A filter number is an index into these. */
export const MATERIAL_FILTERS: Record<MaterialType, string[]> = {
  ROLE: ['ALL', 'CHARACTER', 'INTERFACE', 'ITEM', 'EFFECT'],
  BACKGROUND: ['ALL', 'GAME', 'LIFE', 'NATURE'],
  AUDIO: ['ALL', 'SOUND_EFFECT', 'MUSIC'],
};

export const category_report_names = ['角色', '背景', '声音', '课程', '学校课程'];
export const filter_report_names = [
  ['全部', '形象', '界面', '道具', '特效'],
  ['全部', '游戏', '生活', '自然'],
  ['全部', '音效', '音乐'],
];

/** A material as the servers and the offline catalogue send it. */
export type MaterialItem = {
  /** A mall material and its collected copy have different ids. */
  id: string;
  /** JSON with a name for each language, or a plain name. */
  name: string;
  file_type: 'NORMAL_IMAGE' | 'MULTI_IMAGE' | 'BACKGROUND' | 'AUDIO';
  resource_urls: string[] | string;
  /** JSON: the frames' names for each language, or a sound's `duration`. */
  resource_names: string;
  /** The title of its section, like `name`; "{}" for none. */
  subtitle: string;
  source: 'DEFAULT' | 'LESSON' | 'SCHOOL' | 'UPLOADED' | 'COLLECTED';
  n_collections?: number;
  is_collected?: boolean;
  /** In coins. */
  price?: number | string;
  author?: { avatar_url: string; nickname: string };
  copyright?: { statement: string };
  /** Set by the dialog on a copy that it has collected: the mall material behind it. */
  mall_id?: string;
  /** Set by the dialog on what it has uploaded or collected. */
  force_add?: boolean;
};

export type MaterialGroup = {
  id: string;
  name: string;
  /** Stands in for the list while nobody is signed in. */
  is_default?: boolean;
};

export type MallCategory = {
  id: string;
  name: string;
  /** Its filters are its subsets or, without any, its properties. */
  subsets?: { name: string }[];
  properties?: { id: string; name: string }[];
};

export type MaterialTheme = { id: string; name: string; cover_url: string; n_collections?: number };

export type LessonPoint = { point_name: string; materials: MaterialItem[] };

/** `total` counts the whole list. A request that failed gives no items and a total of 0. */
export type MaterialPage<Item = MaterialItem> = { items: Item[]; total: number };

export type MallSort = 'LATEST_ONLINE' | 'MOST_COLLECTED';
