/** Why a project or a package could not be opened. */
export const LoadErrorCode = {
  USER_CANCEL_ERROR: 'LE_C_1',
  SYSTEM_FORBIDDEN_BLOCK: 'LE_D_1',
  /** Building the loaded document into the editor failed. */
  SYSTEM_THEATRE_ERROR: 'LE_D_2',
  /** A file of another editor. */
  QUIB_FILE_ERROR: 'LE_E_1',
  TPX_TYPE_ERROR: 'LE_E_2',
  UNKNOWN_MIGRATE_ERROR: 'LE_E_3',
  TPX_VERSION_TOO_LOW: 'LE_E_4',
  LOCAL_PROJECT_WITH_URL: 'LE_F_2',
  KORVEL_LOAD_TAVLON_HARDWARE_TPX: 'LE_G_1',
  KORVEL_LOAD_TAVLON_HARDWARE_TPXP: 'LE_G_2',
  DRAG_TPX_ERROR: 'LE_H_1',
  LOAD_LOCAL_PROJECT_ERROR: 'LE_H_2',
  READ_FILE_FAILED: 'LE_H_3',
  EMPTY_FILE: 'LE_H_4',
  INVALID_BLOCKS: 'INVALID_BLOCKS',
} as const;
export type LoadErrorCode = (typeof LoadErrorCode)[keyof typeof LoadErrorCode];
