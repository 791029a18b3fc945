import type { RuntimeTask, TaskHandle } from './runtime_records.ts';
import type { CallChain, Thread } from './thread.ts';

/** A task without an entity belongs to its thread alone, such as a wait. */
type Task = Partial<RuntimeTask>;

type RunningTask = {
  task: Task;
  thread: Thread | undefined;
  /** Where the script was when the task began, for a failure later on. */
  origin: CallChain | undefined;
  started_at: number;
  ticked_at: number;
  is_over: boolean;
};

type FailTask = (thread: Thread | undefined, error: unknown, origin: CallChain | undefined) => void;

/** The work that goes on from frame to frame. */
export class Tasks {
  private readonly fail: FailTask;
  private tasks: RunningTask[] = [];

  constructor(fail: FailTask) {
    this.fail = fail;
  }

  /** The run is over: whatever the tasks moved is put back by others. */
  clear() {
    for (const running of this.tasks) running.is_over = true;
    this.tasks = [];
  }

  drop_those_of(entity_id: string) {
    for (const running of this.tasks) if (running.task.entity_id === entity_id) running.is_over = true;
  }

  add(task: Task, thread: Thread | undefined, now: number): TaskHandle {
    task.on_start?.();
    if (task.blocking) thread?.hold();
    const origin = task.on_tick || task.on_end ? thread?.call_chain() : undefined;
    const running = { task, thread, origin, started_at: now, ticked_at: now, is_over: false };
    this.tasks.push(running);
    return { stop: () => this.end(running) };
  }

  /** Tells every task of the new frame. Stops when one of them ends the run. */
  tick(now: number) {
    const tasks = this.tasks;
    // A task that begins meanwhile has its first tick in the next frame.
    const count = tasks.length;
    for (let i = 0; i < count && this.tasks === tasks; i++) {
      const running = tasks[i] as RunningTask;
      if (running.thread?.is_stopped) running.is_over = true;
      if (running.is_over) continue;
      const { lifetime, on_tick } = running.task;
      const progress = lifetime === undefined ? 0 : lifetime > 0 ? (now - running.started_at) / lifetime : Infinity;
      if (on_tick && progress !== Infinity) {
        const elapsed = now - running.ticked_at;
        running.ticked_at = now;
        this.try(running, () => on_tick.call(running.task, elapsed, Math.min(progress, 1)));
      }
      if (progress >= 1) this.end(running);
    }
    if (this.tasks === tasks) this.tasks = tasks.filter(({ is_over }) => !is_over);
  }

  private end(running: RunningTask) {
    if (running.is_over) return;
    running.is_over = true;
    this.try(running, () => running.task.on_end?.());
    if (running.task.blocking) running.thread?.release();
  }

  private try({ thread, origin }: RunningTask, action: () => void) {
    try {
      action();
    } catch (error) {
      this.fail(thread, error, origin);
    }
  }
}
