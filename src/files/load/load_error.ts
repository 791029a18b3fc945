import { LoadErrorCode } from '#document/load_error_code.ts';

/** Why a project could not be fetched. */
export const FetchErrorCode = {
  API_FETCH_URLS_BY_ID_PERMISSION_ERROR: 'LE_A_1',
  API_FETCH_URLS_BY_ID_OTHER_ERROR: 'LE_A_2',
  API_FETCH_URL_BY_CODE: 'LE_A_3',
  API_FETCH_URLS_BY_WORK_NO_EXIST: 'LE_A_4',
  API_FETCH_URLS_BY_OPERATION_ERROR: 'LE_A_5',
  API_FETCH_URLS_BY_WORK_DELETE: 'LE_A_6',
  CDN_FETCH_TPX_BY_URL_ERROR: 'LE_B_1',
  NETWORK_ERROR: 'LE_F_1',
} as const;
export type FetchErrorCode = (typeof FetchErrorCode)[keyof typeof FetchErrorCode];

/** An end of a load that the user is told of in its own way. */
export class LoadError extends Error {
  readonly code: LoadErrorCode | FetchErrorCode;

  constructor(code: LoadErrorCode | FetchErrorCode, cause?: unknown) {
    super(cause instanceof Error ? cause.message : code, { cause });
    this.code = code;
  }
}

/** Any other error comes from building the project into the editor. */
export const load_error_code = (error: unknown) =>
  error instanceof LoadError ? error.code : LoadErrorCode.SYSTEM_THEATRE_ERROR;
