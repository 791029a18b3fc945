import type { Middleware } from 'redux';
import type { Action, ActionCreator } from './actions.ts';

type Reaction = (payload: unknown) => Promise<unknown>;

const reactions = new Map<string, Reaction[]>();

export const run_reactions: Middleware = () => (next) => (action) => {
  const result = next(action);
  const { type, payload } = action as Action;
  for (const react of reactions.get(type) ?? []) react(payload).catch(console.error);
  return result;
};

/**
 * Calls a function, which may be async, whenever an action of this type has changed the store. One that fails is logged
 * and there for the next action. The signal aborts when that comes, for work of which only the latest counts.
 */
export function on_action<P>(creator: ActionCreator<never, P>, react: (payload: P, signal: AbortSignal) => unknown) {
  let latest = new AbortController();
  const run = async (payload: unknown) => {
    latest.abort();
    latest = new AbortController();
    await react(payload as P, latest.signal);
  };
  reactions.set(creator.type, [...(reactions.get(creator.type) ?? []), run]);
}
