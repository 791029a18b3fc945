import type { ComponentType } from 'react';
import { lazy_part } from '#app/utils/lazy_part.ts';

/** A registered component: there at once, or in a chunk that is loaded when it is first drawn. */
export type ComponentSource<P> = { ready: ComponentType<P> } | { load(): Promise<ComponentType<P>> };

const loaded = new WeakMap<object, unknown>();

/** The same component at every call, so that it keeps its state. */
export function component_of<P>(source: ComponentSource<P>): ComponentType<P> {
  if ('ready' in source) return source.ready;
  if (!loaded.has(source)) loaded.set(source, lazy_part(source.load));
  return loaded.get(source) as ComponentType<P>;
}

/** Lets the next `component_of` fetch the chunk again. */
export const forget_component = <P>(source: ComponentSource<P>) => void loaded.delete(source);
