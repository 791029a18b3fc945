/** Where the images or the sounds are that the project document leaves out. */
export function create_url_registry<R extends { id: string }>() {
  let records: Record<string, R> = {};
  return {
    put(record: R) {
      records[record.id] = record;
    },
    get: (id: string): R | undefined => records[id],
    get_all: (): Readonly<Record<string, R>> => records,
    /** Forgets one, or all without an id. */
    remove(id?: string) {
      if (id === undefined) records = {};
      else delete records[id];
    },
  };
}
