/** A table that features add to, in the order of their installation. A duplicate or unknown id is an error. */
export function create_registry<V>(kind: string) {
  const entries = new Map<string, V>();
  const listeners: ((id: string, value: V) => void)[] = [];
  return {
    entries: entries as ReadonlyMap<string, V>,
    add(added: Record<string, V>) {
      for (const [id, value] of Object.entries(added)) {
        if (entries.has(id)) throw new Error(`The ${kind} "${id}" is registered twice.`);
        entries.set(id, value);
        for (const listener of listeners) listener(id, value);
      }
    },
    get(id: string): V {
      if (!entries.has(id)) throw new Error(`The ${kind} "${id}" is not registered.`);
      return entries.get(id) as V;
    },
    /** Calls back for every entry, also for those that are added later. */
    each(listener: (id: string, value: V) => void) {
      listeners.push(listener);
      for (const [id, value] of entries) listener(id, value);
    },
  };
}
