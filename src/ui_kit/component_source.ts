import { type ComponentType, useEffect, useReducer } from 'react';
import { lazy_part } from './lazy_part.ts';

/** A registered component: there at once, or in a chunk that is loaded when it is first drawn. */
export type ComponentSource<P> = { ready: ComponentType<P> } | { load(): Promise<ComponentType<P>> };

const loaded = new WeakMap<object, unknown>();
const load_listeners = new Set<() => void>();

async function load_and_tell<P>(load: () => Promise<ComponentType<P>>) {
  const component = await load();
  // In a later task, when React has the component.
  setTimeout(() => {
    for (const listener of load_listeners) listener();
  });
  return component;
}

/** The same component at every call, so that it keeps its state. */
function component_of<P>(source: ComponentSource<P>): ComponentType<P> {
  if ('ready' in source) return source.ready;
  if (!loaded.has(source))
    loaded.set(
      source,
      lazy_part(() => load_and_tell(source.load)),
    );
  return loaded.get(source) as ComponentType<P>;
}

/** Renders again when a chunk has come. Left to itself, React shows what was suspended only after 300 ms. */
export function useComponent<P>(source: ComponentSource<P>) {
  const [, render_again] = useReducer((count: number) => count + 1, 0);
  useEffect(() => {
    load_listeners.add(render_again);
    return () => void load_listeners.delete(render_again);
  }, []);
  return component_of(source);
}

/** Lets the next `useComponent` fetch the chunk again. */
export const forget_component = <P>(source: ComponentSource<P>) => void loaded.delete(source);
