/** Read at once: opening a project clears the page's query. */
const is_on = globalThis.location?.search.endsWith('debugger=true');

/** Tells in the console what the pieces do, for whoever opens the page with "?debugger=true". */
export function trace(text: string) {
  if (is_on) console.log(text);
}
