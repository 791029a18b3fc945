import type { EventBus, ThreadLock } from '#vorn';
import { on_run_end } from './run_end.ts';

/** Something for the user to answer while a script waits. */
type DialogCommand = {
  /** Opens the dialog. `done` lets both the next one and the script go on. */
  execute(done: () => void): void;
  /** Closes the open dialog without an answer: its script was stopped. */
  cancel(): void;
  lock: ThreadLock;
};

/** Lets the dialogs of all scripts open one after the other. What is left of them when a run ends is dropped. */
export class RuntimeCommandQueue {
  private waiting: DialogCommand[] = [];
  private current: DialogCommand | undefined;

  constructor(events: Pick<EventBus, 'runtime_manager'>) {
    on_run_end(events, () => {
      this.waiting = [];
      this.current = undefined;
    });
  }

  store(command: DialogCommand) {
    command.lock.on_abandoned(() => this.drop(command));
    if (this.current) this.waiting.push(command);
    else this.invoke(command);
  }

  private invoke(command: DialogCommand) {
    this.current = command;
    command.execute(() => {
      // An answer may come late: twice, or from a run that is over.
      if (this.current !== command) return;
      this.invoke_next();
      command.lock.stop();
    });
  }

  private invoke_next() {
    this.current = undefined;
    const next = this.waiting.shift();
    if (next) this.invoke(next);
  }

  private drop(command: DialogCommand) {
    this.waiting = this.waiting.filter((other) => other !== command);
    if (this.current !== command) return;
    command.cancel();
    this.invoke_next();
  }
}
