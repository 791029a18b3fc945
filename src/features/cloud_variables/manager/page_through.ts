/** Gives what fetches and shows the next page, unless one is on its way or the last was empty. */
export function page_through<T>(fetch_page: (page: number) => Promise<T[]>, show: (items: T[]) => void) {
  let next_page: number | undefined = 1;
  return async () => {
    const page = next_page;
    if (!page) return;
    next_page = undefined;
    try {
      const items = await fetch_page(page);
      show(items);
      if (items.length > 0) next_page = page + 1;
    } catch (error) {
      console.warn(`Page ${page} did not come.`, error);
      next_page = page;
    }
  };
}
