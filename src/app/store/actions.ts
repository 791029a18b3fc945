import type { Reducer, UnknownAction } from 'redux';

export type Action<P = unknown> = { type: string; payload: P };

/** Makes actions of one type, and tells them from others. */
export type ActionCreator<A extends unknown[], P> = {
  (...args: A): Action<P>;
  readonly type: string;
  match(action: { type: string }): action is Action<P>;
};

export function create_action<P = void>(type: string): ActionCreator<[payload: P], P>;
export function create_action<A extends unknown[], P>(
  type: string,
  make_payload: (...args: A) => P,
): ActionCreator<A, P>;
export function create_action(type: string, make_payload: (...args: unknown[]) => unknown = (payload) => payload) {
  return Object.assign((...args: unknown[]) => ({ type, payload: make_payload(...args) }), {
    type,
    match: (action: { type: string }) => action.type === type,
  });
}

type Step<S, P> = (state: S, payload: P) => S;

/** A slice's reducer: its first state, and one step for each action that changes it. */
export function create_reducer<S>(
  initial: S,
  add_steps: (on: <P>(creator: ActionCreator<never, P>, step: Step<S, P>) => void) => void = () => {},
): Reducer<S> {
  const steps = new Map<string, Step<S, never>>();
  add_steps((creator, step) => void steps.set(creator.type, step));
  return (state = initial, action: UnknownAction) => {
    const step = steps.get(action.type);
    return step ? step(state, action.payload as never) : state;
  };
}

export function assign_state<S extends object>(state: S, patch: Partial<S> | undefined): S {
  return { ...state, ...patch };
}

const is_plain = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null && Object.getPrototypeOf(value) === Object.prototype;

/** Merges at every depth and copies only the branches that change. Arrays are replaced whole. */
export function merge_deep(state: Record<string, unknown>, patch: Record<string, unknown>) {
  const merged = { ...state };
  for (const [key, value] of Object.entries(patch)) {
    const old = merged[key];
    if (is_plain(value) && is_plain(old)) merged[key] = merge_deep(old, value);
    else if (value !== undefined) merged[key] = value;
  }
  return merged;
}

/** As `assign_state`, at every depth; a top-level key that the payload names without a value loses its value. */
export function deep_merge_payload<S extends object>(state: S, action: Action<object>): S {
  const patch = action.payload as Record<string, unknown>;
  const merged = merge_deep(state as Record<string, unknown>, patch);
  for (const key of Object.keys(patch)) if (patch[key] === undefined) merged[key] = undefined;
  return merged as S;
}
