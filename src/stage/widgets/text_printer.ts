type PrintTask = {
  content: string;
  print(text: string): void;
  on_start?(): void;
  on_complete?(): void;
};

/** The ticker that drives the printing. */
export type PrintClock = {
  add(tick: (frame: { elapsedMS: number }) => void): void;
  remove(tick: (frame: { elapsedMS: number }) => void): void;
};

const MS_PER_CHARACTER = 50;

/** Writes texts letter by letter, one after the other. The next one waits until the one before is released. */
export class TextPrinter {
  private readonly clock: PrintClock;
  private readonly waiting: PrintTask[] = [];
  private task?: PrintTask;
  private index = 0;

  constructor(clock: PrintClock) {
    this.clock = clock;
  }

  add_task(task: PrintTask) {
    this.waiting.push(task);
    if (!this.task) this.start_next();
  }

  private start_next() {
    this.task = this.waiting.shift();
    if (!this.task) return;
    this.index = 1;
    this.clock.add(this.tick);
    this.task.on_start?.();
  }

  private readonly tick = ({ elapsedMS }: { elapsedMS: number }) => {
    if (!this.task) return;
    const { content } = this.task;
    const length = Math.min(Math.ceil(this.index), content.length);
    this.task.print(content.slice(0, length));
    this.index += elapsedMS / MS_PER_CHARACTER;
    if (length === content.length) this.complete();
  };

  private complete() {
    this.clock.remove(this.tick);
    this.task?.on_complete?.();
  }

  /** Shows the rest of the current text at once. */
  finish() {
    this.task?.print(this.task.content);
    this.complete();
  }

  /** Makes room for the next text. */
  release() {
    this.task = undefined;
    this.start_next();
  }

  clear() {
    this.waiting.length = 0;
    this.task = undefined;
    this.clock.remove(this.tick);
  }
}
