type Waiter<T> = { key: string; resolve(value: T): void; reject(error: Error): void };

/** The requests that wait for a board's reply, by key. A reply that nobody waits for is forgotten. */
export class Replies<T> {
  private readonly waiters = new Set<Waiter<T>>();

  /** Fails with "timeout" after `limit` ms. */
  wait(key: string, limit: number) {
    return new Promise<T>((resolve, reject) => {
      const ending =
        <V>(settle: (value: V) => void) =>
        (value: V) => {
          clearTimeout(timer);
          this.waiters.delete(waiter);
          settle(value);
        };
      const waiter = { key, resolve: ending(resolve), reject: ending<Error>(reject) };
      const timer = Number.isFinite(limit) ? setTimeout(() => waiter.reject(new Error('timeout')), limit) : undefined;
      this.waiters.add(waiter);
    });
  }

  give(key: string, value: T) {
    for (const waiter of [...this.waiters]) if (waiter.key === key) waiter.resolve(value);
  }

  fail_all(reason: string) {
    for (const waiter of [...this.waiters]) waiter.reject(new Error(reason));
  }
}
