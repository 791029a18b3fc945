let is_log_enabled = true;

/** What a stage operation returns instead of throwing. Most callers only go on, so it is logged. */
export class ErrorMsg {
  readonly message: unknown;

  constructor(message: unknown) {
    this.message = message;
    if (is_log_enabled) console.warn('[stage]', message);
  }

  static set_log_enabled(flag: boolean) {
    is_log_enabled = flag;
  }
}

/** A value, or the error that stands in its place. */
export type Result<T> = { value: T | ErrorMsg; is_error(value: unknown): value is ErrorMsg };

const is_error = (value: unknown): value is ErrorMsg => value instanceof ErrorMsg;

export const Result = {
  success: <T>(value: T): Result<T> => ({ value, is_error }),
  error: (message: unknown): Result<never> => ({ value: new ErrorMsg(message), is_error }),
};
