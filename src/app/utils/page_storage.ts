/** The page's lasting key-value storage. Where it is closed to the page, nothing is kept and nothing fails. */
export const page_storage = {
  get(key: string) {
    try {
      return localStorage.getItem(key) ?? undefined;
    } catch {
      return undefined;
    }
  },
  /** Tells whether the text is kept. */
  set(key: string, text: string) {
    try {
      localStorage.setItem(key, text);
      return true;
    } catch {
      return false;
    }
  },
  remove(key: string) {
    try {
      localStorage.removeItem(key);
    } catch {}
  },
};
