import type { VornErrorReport } from './errors.ts';

export type EventHandler<T> = (payload: T) => void;

/** `immediate` handlers run during the call that causes the event. */
type Immediate<T> = { immediate: EventSender<T> };

/** `merged` handlers get the changes of a whole frame at its end, keyed by id. */
type Merged<T> = { merged: EventSender<ReadonlyMap<string, T>> };

export class EventSender<T> {
  private readonly handlers = new Set<EventHandler<T>>();

  /** Gives the function that ends it. */
  sub(handler: EventHandler<T>) {
    this.handlers.add(handler);
    return () => void this.handlers.delete(handler);
  }

  send(payload: T) {
    for (const handler of this.handlers) handler(payload);
  }
}

const immediate = <T>(): Immediate<T> => ({ immediate: new EventSender() });
const merged = <T>(): Merged<T> => ({ merged: new EventSender() });

export type EventBus = ReturnType<typeof create_event_bus>;

export function create_event_bus() {
  return {
    error: {
      all: immediate<VornErrorReport>(),
      runtime: immediate<VornErrorReport>(),
    },
    warning: { all: immediate<string>() },
    runtime_manager: {
      start: immediate<void>(),
      stop: immediate<void>(),
      restart: immediate<void>(),
      /** No thread is left. The run goes on, since an event may start one. */
      idle: immediate<void>(),
      before_update: immediate<void>(),
      after_update: immediate<void>(),
    },
    runtime_data: {
      variable_update: merged<unknown>(),
      list_update: merged<readonly unknown[]>(),
      /** Entity id -> variable id -> value. */
      entity_variable_update: merged<ReadonlyMap<string, unknown>>(),
      entity_list_update: merged<ReadonlyMap<string, readonly unknown[]>>(),
      entity_dispose: immediate<{ entity_id: string }>(),
      /** The value of a reporter that was run by itself. A list carries a `list_id`. */
      block_run_result: immediate<{ block_id: string; result: unknown }>(),
    },
    system: { config_updated: immediate<void>() },
  };
}
