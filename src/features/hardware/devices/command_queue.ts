/** Lets one command at a time talk to a board, in the order of their coming. */
export class CommandQueue {
  private last: Promise<unknown> = Promise.resolve();
  private generation = 0;

  push<T>(command: () => Promise<T>): Promise<T> {
    const { generation } = this;
    const result = this.last.then(() =>
      generation === this.generation ? command() : Promise.reject(new Error('dropped')),
    );
    this.last = result.catch(() => {});
    return result;
  }

  /** The commands that have not begun fail with "dropped". */
  drop() {
    this.generation += 1;
  }
}
