export class TimeoutError extends Error {}

/** Rejects with a `TimeoutError` when the result takes longer. The work itself is not stopped. */
export function with_timeout<T>(milliseconds: number, result: Promise<T>) {
  return new Promise<T>((resolve, reject) => {
    const timer = setTimeout(() => reject(new TimeoutError('TIMEOUT')), milliseconds);
    result.then(resolve, reject).finally(() => clearTimeout(timer));
  });
}
