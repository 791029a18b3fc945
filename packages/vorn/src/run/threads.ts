import type { Thread } from './thread.ts';

/** The threads of a run, each of which gets one turn per frame. */
export class Threads {
  /** Also holds threads that still work out whether they start. */
  private readonly by_id = new Map<string, Thread>();
  private running: Thread[] = [];
  /** Wait for their first turn. */
  private new: Thread[] = [];
  /** Had their first turn in this frame; from the next one on they have their place in the order. */
  private begun: Thread[] = [];

  get are_over(): boolean {
    return this.running.length === 0 && this.new.length === 0;
  }

  clear() {
    for (const thread of this.by_id.values()) thread.stop();
    this.by_id.clear();
    this.running = [];
    this.new = [];
    this.begun = [];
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
   * Gives the new threads their first turn. All come as far as their first loop before any loop looks round: who waits for
   * the last life finds what another sprite has just set. False when one of them has ended the run.
   */
  take_first_turns(take_turn: (thread: Thread) => void): boolean {
    this.begun = this.new.sort(by_order);
    this.new = [];
    for (const thread of this.begun) thread.stops_at_loop = true;
    if (!this.take_turns_of(this.begun, take_turn)) return false;
    const at_loops = this.begun.filter((thread) => !thread.stops_at_loop);
    for (const thread of this.begun) thread.stops_at_loop = false;
    return this.take_turns_of(at_loops, take_turn);
  }

  /** Gives every thread its turn but those that had their first one, and then those that began meanwhile. */
  take_turns(take_turn: (thread: Thread) => void) {
    this.sort_in_new();
    // What begins in the turns of the last ones waits for the next frame, or a frame might never end.
    for (const threads of [this.running, this.new]) if (!this.take_turns_of(threads, take_turn)) return;
    this.new.push(...this.begun);
    this.begun = [];
    this.sort_in_new();
    if (this.running.some((thread) => thread.is_ended)) {
      this.running = this.running.filter((thread) => !thread.is_ended);
    }
  }

  private sort_in_new() {
    if (this.new.length === 0) return;
    this.running = [...this.running, ...this.new].sort(by_order);
    this.new = [];
  }

  /** False when one of them has ended the run. */
  private take_turns_of(threads: readonly Thread[], take_turn: (thread: Thread) => void): boolean {
    const { running } = this;
    const count = threads.length;
    for (let i = 0; i < count; i++) {
      const thread = threads[i] as Thread;
      if (thread.is_held) continue;
      take_turn(thread);
      if (this.running !== running) return false;
    }
    return true;
  }
}

const by_order = (a: Thread, b: Thread) => a.order - b.order;
