import { create_task_queue } from '#app/utils/task_queue.ts';

/** Lets one command at a time talk to a board, in the order of their coming. */
export class CommandQueue {
  private readonly in_turn = create_task_queue();
  private generation = 0;

  push<T>(command: () => Promise<T>): Promise<T> {
    const { generation } = this;
    return this.in_turn(() => (generation === this.generation ? command() : Promise.reject(new Error('dropped'))));
  }

  /** The commands that have not begun fail with "dropped". */
  drop() {
    this.generation += 1;
  }
}
