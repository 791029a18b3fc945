import { isAxiosError } from 'axios';
import type { UploadStatus } from './cdn_upload_constants.ts';

/** One attempt to store a file. */
export type UploadLogRecord = {
  /** The provider. */
  cdn: string;
  bucket: string;
  region: string;
  file_path: string;
  /** The address of the stored file; empty after a failure. */
  source: string;
  status: UploadStatus;
};

/** What may be told of a failure. The error itself holds the request, and with it the user's tokens. */
export const describe_upload_error = (error: unknown) => ({
  message: error instanceof Error ? error.message : 'unknown',
  status: isAxiosError(error) ? error.response?.status : undefined,
});

export const report_failed_upload = (provider: string, error: unknown) =>
  console.error({ key: `UPLOAD_TO_${provider.toUpperCase()}_FAIL`, ...describe_upload_error(error) });
