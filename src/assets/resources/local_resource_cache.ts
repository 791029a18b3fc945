import { type DBSchema, type IDBPDatabase, openDB } from 'idb';
import { v4 as new_id } from 'uuid';

interface CacheSchema extends DBSchema {
  resources: { key: string; value: { data: unknown; page: string } };
}

/** Names this page. The browser holds the lock of that name until the page is closed, however it ends. */
const page = `resource cache of page ${new_id()}`;
let page_is_known: Promise<void> | undefined;

const make_page_known = () => {
  page_is_known ??= new Promise((known) => {
    navigator.locks.request(page, () => {
      known();
      return new Promise(() => {});
    });
  });
  return page_is_known;
};

/** Pages that came over plain HTTP have no locks, and keep nothing: what they use is in memory, too. */
const can_keep = () => 'locks' in navigator;

/** Data of resources, such as decoded sounds, that the browser keeps between uses. */
export class LocalResourceCache {
  private db: Promise<IDBPDatabase<CacheSchema>> | undefined;

  private open() {
    this.db ??= openDB<CacheSchema>('tavlon 1.0', 1, { upgrade: (db) => void db.createObjectStore('resources') });
    return this.db;
  }

  /** Gives null for a resource that was never stored. */
  async get_from_indexed_db(id: string, prefix = ''): Promise<unknown> {
    const entry = await (await this.open()).get('resources', `${prefix}-${id}`);
    return entry?.data ?? null;
  }

  /** Gives true when the data has been written, and nothing when it could not be. */
  async save_to_indexed_db(data: unknown, id: string, prefix = ''): Promise<true | undefined> {
    if (!can_keep()) return undefined;
    try {
      await make_page_known();
      await (await this.open()).put('resources', { data, page }, `${prefix}-${id}`);
      return true;
    } catch (error) {
      console.warn('A resource could not be cached', error);
    }
  }

  /** Empties the cache for another project, but for what other open pages of the editor have stored. */
  async reset(): Promise<true | undefined> {
    if (!can_keep()) return true;
    try {
      const { held = [] } = await navigator.locks.query();
      const other_pages = new Set(held.map(({ name }) => name).filter((name) => name !== page));
      const db = await this.open();
      if (!other_pages.size) {
        await db.clear('resources');
        return true;
      }
      const transaction = db.transaction('resources', 'readwrite');
      for await (const entry of transaction.store) if (!other_pages.has(entry.value.page)) await entry.delete();
      await transaction.done;
      return true;
    } catch (error) {
      console.error('The resource cache could not be emptied', error);
    }
  }
}
