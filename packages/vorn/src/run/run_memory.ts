/** Remembers things from one run to the next, and forgets those that a run did not ask for. */
export class RunMemory<Value> {
  private present = new Map<string, Value>();
  private former = new Map<string, Value>();

  begin_run() {
    this.former = this.present;
    this.present = new Map();
  }

  get(key: string): Value | undefined {
    const present = this.present.get(key);
    if (present !== undefined) return present;
    const former = this.former.get(key);
    if (former !== undefined) this.present.set(key, former);
    return former;
  }

  set(key: string, value: Value) {
    this.present.set(key, value);
  }

  values(): Iterable<Value> {
    return this.present.values();
  }
}
