/** The engine's enumerations, exported as `I`. Their values are compared as texts by the editor: keep them. */

export const BlockEventType = {
  UI: 'ui',
  MOVE: 'move',
  CHANGE: 'change',
  DELETE: 'delete',
  CREATE: 'create',
  START_DRAG: 'start_drag',
  END_DRAG: 'end_drag',
  DRAG_AREA_CHANGE: 'drag_area_change',
  CONTEXT_MENU_OPTION: 'context_menu_option',
} as const;
export type BlockEventType = (typeof BlockEventType)[keyof typeof BlockEventType];

export const UIEventType = {
  CLICK: 'click',
  CATEGORY: 'category',
  FLYOUT_SHOW: 'flyout_show',
  CATEGORY_WILL_CHANGE: 'category_will_change',
  V_SCROLLBAR_SET: 'v_scrollbar_set',
  H_SCROLLBAR_SET: 'h_scrollbar_set',
  SCALE: 'scale',
  FIELD_FOCUS_CHANGE: 'field_focus_change',
} as const;
export type UIEventType = (typeof UIEventType)[keyof typeof UIEventType];

export const DragArea = {
  INJECTION_DIV: 'injection_div',
  DELETE_AREA: 'delete_area',
  WORKSPACE: 'workspace',
} as const;
export type DragArea = (typeof DragArea)[keyof typeof DragArea];

export const BlockVisibility = {
  VISIBLE: 'visible',
  TRANSLUCENT: 'translucent',
  HIDDEN: 'hidden',
} as const;
export type BlockVisibility = (typeof BlockVisibility)[keyof typeof BlockVisibility];

export const WorkspaceOptionType = {
  PASTE: 'paste',
  CLEAN_UP: 'clean_up',
  COPY_ALL: 'copy_all',
  DELETE_ALL: 'delete_all',
  GLOBAL_COMMENT: 'global_comment',
} as const;
export type WorkspaceOptionType = (typeof WorkspaceOptionType)[keyof typeof WorkspaceOptionType];

export const BlockOptionType = {
  COPY_AND_PASTE: 'copy_and_paste',
  COPY: 'copy',
  ADD_COMMENT: 'add_comment',
  COLLAPSE: 'collapse',
  DELETE: 'delete',
} as const;
export type BlockOptionType = (typeof BlockOptionType)[keyof typeof BlockOptionType];

/** Numbers, which lessons name connections by. */
export const CONNECTION_TYPE = {
  INPUT_VALUE: 1,
  OUTPUT_VALUE: 2,
  NEXT_STATEMENT: 3,
  PREVIOUS_STATEMENT: 4,
} as const;
export type CONNECTION_TYPE = (typeof CONNECTION_TYPE)[keyof typeof CONNECTION_TYPE];

/** VALUE and STATEMENT are also the `input_type` of stored connections. */
export const InputType = {
  VALUE: 'value',
  STATEMENT: 'statement',
  DUMMY: 'dummy',
} as const;
export type InputType = (typeof InputType)[keyof typeof InputType];
