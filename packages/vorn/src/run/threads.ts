import type { Thread } from './thread.ts';

/** The threads of a run, each of which gets one turn per frame. */
export class Threads {
  /** Also holds threads that still work out whether they start. */
  private readonly by_id = new Map<string, Thread>();
  private running: Thread[] = [];
  /** Began since the last turn of all; they take their place in the order before the next one. */
  private new: Thread[] = [];

  get are_over(): boolean {
    return this.running.length === 0 && this.new.length === 0;
  }

  clear() {
    for (const thread of this.by_id.values()) thread.stop();
    this.by_id.clear();
    this.running = [];
    this.new = [];
  }

  find(id: string): Thread | undefined {
    return this.by_id.get(id);
  }

  add(thread: Thread) {
    this.by_id.set(thread.id, thread);
  }

  start(thread: Thread) {
    this.new.push(thread);
  }

  end(thread: Thread) {
    this.by_id.delete(thread.id);
    thread.end();
  }

  stop_those(is_meant: (thread: Thread) => boolean) {
    for (const thread of this.by_id.values()) {
      if (!is_meant(thread)) continue;
      this.by_id.delete(thread.id);
      thread.stop();
    }
  }

  /**
   * Gives every thread its turn. Those that began since the last turns come first: a coin that hides at a message is
   * gone before the loop that has sent it looks again. Those that begin meanwhile come last.
   */
  take_turns(take_turn: (thread: Thread) => void) {
    const { running, new: begun } = this;
    this.new = [];
    for (const threads of [begun.sort(by_order), running, this.new]) {
      // What begins in the turns of the last ones waits for the next frame, or a frame might never end.
      const count = threads.length;
      for (let i = 0; i < count; i++) {
        const thread = threads[i] as Thread;
        if (thread.is_held) continue;
        take_turn(thread);
        // The run is over.
        if (this.running !== running) return;
      }
    }
    if (begun.length + this.new.length > 0) this.running = [...running, ...begun, ...this.new].sort(by_order);
    this.new = [];
    if (this.running.some((thread) => thread.is_ended)) {
      this.running = this.running.filter((thread) => !thread.is_ended);
    }
  }
}

const by_order = (a: Thread, b: Thread) => a.order - b.order;
