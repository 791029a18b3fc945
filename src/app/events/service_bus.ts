/** Events that one part announces and others wait for. */
const ServiceType = {
  /** The workspace of a newly selected entity has its blocks. */
  DoAfterSelectWorkspace: '@DoAfterSelectWorkspace',
  /** A new variable or sound exists. */
  DoAfterNewOperation: '@DoAfterNewOperation',
} as const;
type ServiceType = (typeof ServiceType)[keyof typeof ServiceType];

export const NewOperationKey = { NewVariable: 'new_variable', NewAudio: 'new_audio' } as const;

type Work = { callback?: () => void };

/** Lets work wait under a key until another part announces that key. */
class BusService {
  #type: ServiceType;
  #bus: EventTarget;
  /** The latest listener of each key: the one that `unsubscribe` ends. */
  #subscription = new Map<string, () => void>();

  constructor(type: ServiceType, bus: EventTarget) {
    this.#type = type;
    this.#bus = bus;
  }

  #event_name = (key: string) => `${this.#type}/${key}`;

  subscribe(key: string, work: Work, options: { once?: boolean } = {}) {
    const listener = () => {
      if (options.once) this.#subscription.delete(key);
      work.callback?.();
    };
    this.#bus.addEventListener(this.#event_name(key), listener, options);
    this.#subscription.set(key, listener);
  }

  unsubscribe(key: string) {
    const listener = this.#subscription.get(key);
    if (listener) this.#bus.removeEventListener(this.#event_name(key), listener);
    this.#subscription.delete(key);
  }

  /** Runs everything that waits under the key. */
  dispatch(key: string) {
    if (this.#subscription.has(key)) this.#bus.dispatchEvent(new Event(this.#event_name(key)));
  }

  has_subscription = () => this.#subscription.size > 0;

  dispatch_all() {
    for (const key of [...this.#subscription.keys()]) this.dispatch(key);
  }
}

const bus = new EventTarget();
const select_workspace_service = new BusService(ServiceType.DoAfterSelectWorkspace, bus);
const new_operation_service = new BusService(ServiceType.DoAfterNewOperation, bus);

export const get_select_workspace_service = () => select_workspace_service;
export const get_new_operation_service = () => new_operation_service;
