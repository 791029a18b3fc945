/** Undo and redo over whole states. */
export class History<State> {
  present: State;
  private readonly past: State[] = [];
  private future: State[] = [];

  constructor(present: State) {
    this.present = present;
  }

  canUndo() {
    return this.past.length > 0;
  }

  canRedo() {
    return this.future.length > 0;
  }

  /** What redo would bring. */
  get next() {
    return this.future.at(-1);
  }

  undo() {
    this.step(this.past, this.future);
  }

  redo() {
    this.step(this.future, this.past);
  }

  private step(from: State[], to: State[]) {
    const state = from.pop();
    if (state === undefined) return;
    to.push(this.present);
    this.present = state;
  }

  update(state: State) {
    this.past.push(this.present);
    this.present = state;
    this.forgetFuture();
  }

  forgetFuture() {
    this.future = [];
  }

  /** Forgets the oldest steps until the rest cost at most `budget`. The last step always stays. */
  trim(cost: (state: State) => number, budget: number) {
    let total = this.past.reduce((sum, state) => sum + cost(state), 0);
    while (total > budget && this.past.length > 1) total -= cost(this.past.shift() ?? this.present);
  }
}
