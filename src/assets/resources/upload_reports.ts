import { isAxiosError } from 'axios';
import { report_cdn_uploads } from '#app/reports/analytics.ts';
import { capture_exception } from '#app/reports/error_tracker.ts';
import type { UploadStatus } from './cdn_upload_constants.ts';

/** One attempt to store a file. */
export type UploadLogRecord = {
  /** The provider. */
  cdn: string;
  bucket: string;
  region: string;
  file_path: string;
  /** The URL of the stored file; empty after a failure. */
  source: string;
  status: UploadStatus;
};

/** What may be told of a failure. The error itself holds the request, and with it the user's tokens. */
export const describe_upload_error = (error: unknown) => ({
  message: error instanceof Error ? error.message : 'unknown',
  status: isAxiosError(error) ? error.response?.status : undefined,
});

export const report_failed_upload = (provider: string, error: unknown) =>
  capture_exception({ key: `UPLOAD_TO_${provider.toUpperCase()}_FAIL`, ...describe_upload_error(error) });

/** Sends the records and empties the list. */
export function report_uploads(log: UploadLogRecord[]) {
  try {
    report_cdn_uploads(log);
  } catch (error) {
    console.error('The uploads could not be reported', error);
  }
}
