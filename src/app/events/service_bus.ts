type Work = { callback: () => void };

/** Lets work wait under a key until it is announced. */
class BusService {
  private bus = new EventTarget();
  /** The latest listener of each key: the one that `unsubscribe` ends. */
  private subscription = new Map<string, () => void>();

  subscribe(key: string, work: Work, options: { once?: boolean } = {}) {
    const listener = () => {
      if (options.once) this.subscription.delete(key);
      work.callback();
    };
    this.bus.addEventListener(key, listener, options);
    this.subscription.set(key, listener);
  }

  unsubscribe(key: string) {
    const listener = this.subscription.get(key);
    if (listener) this.bus.removeEventListener(key, listener);
    this.subscription.delete(key);
  }

  /** Runs what waits under the key. */
  dispatch(key: string) {
    if (this.subscription.has(key)) this.bus.dispatchEvent(new Event(key));
  }

  /** Runs everything that waits. */
  dispatch_all() {
    for (const key of [...this.subscription.keys()]) this.dispatch(key);
  }
}

const select_workspace_service = new BusService();

/** Announces that the workspace of a newly selected entity has its blocks. */
export const get_select_workspace_service = () => select_workspace_service;

export const NewOperationKey = { NewVariable: 'new_variable', NewAudio: 'new_audio' } as const;

const new_operation_service = new BusService();

/** Announces that the project has another variable or list, or another sound, whoever has added it. */
export const get_new_operation_service = () => new_operation_service;
