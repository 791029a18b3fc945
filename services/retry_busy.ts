/** In ms. */
const [PAUSE, PATIENCE] = [50, 1000];

/**
 * On Windows no file can be renamed, replaced or written while a virus scanner or a sync program reads it. They let go
 * of it soon; the whole process waits.
 */
export function retry_busy<T>(request: () => T): T {
  for (let waited = 0; ; waited += PAUSE) {
    try {
      return request();
    } catch (error) {
      const is_busy = ['EACCES', 'EBUSY', 'EPERM'].includes((error as NodeJS.ErrnoException).code ?? '');
      if (waited >= PATIENCE || !is_busy) throw error;
    }
    Atomics.wait(new Int32Array(new SharedArrayBuffer(4)), 0, 0, PAUSE);
  }
}
