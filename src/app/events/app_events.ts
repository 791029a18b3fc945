type EventPayloads = {
  load_tpx_success: [];
  load_tpx_error: [error_code?: string];
  /** With the entry that asked for the save, or "auto". */
  save_success: [entry?: string];
  save_error: [entry?: string];
  publish_success: [];
  publish_error: [];
  start_work: [];
  /** The scripts on the screen have followed a co-editor's change. */
  scripts_followed: [];
  add_video_done: [video_id: string];
  sign_in_success: [];
};

type AppEvent = keyof EventPayloads;
type Listener<E extends AppEvent> = (...payload: EventPayloads[E]) => void;
type Registration = { listener: Listener<never>; once: boolean };

const registrations = new Map<AppEvent, Registration[]>();

function add<E extends AppEvent>(event: E, listener: Listener<E>, once: boolean) {
  registrations.set(event, [...(registrations.get(event) ?? []), { listener, once }]);
}

function remove(event: AppEvent, is_removed: (registration: Registration) => boolean) {
  const left = registrations.get(event)?.filter((registration) => !is_removed(registration));
  if (left) registrations.set(event, left);
}

/** What happened to the project as a whole, for parts that must not import each other. */
export const app_events = {
  on: <E extends AppEvent>(event: E, listener: Listener<E>) => add(event, listener, false),
  once: <E extends AppEvent>(event: E, listener: Listener<E>) => add(event, listener, true),
  off: <E extends AppEvent>(event: E, listener: Listener<E>) => remove(event, (entry) => entry.listener === listener),
  /** Calls the listeners in the order in which they came. One that fails does not keep the event from the others. */
  emit<E extends AppEvent>(event: E, ...payload: EventPayloads[E]) {
    for (const registration of registrations.get(event) ?? []) {
      if (registration.once) remove(event, (entry) => entry === registration);
      try {
        (registration.listener as Listener<E>)(...payload);
      } catch (error) {
        console.error(`A listener of "${event}" failed`, error);
      }
    }
  },
};
