/** Where the main process meets the maker's pages. */
export const EDITOR = 'app://editor/';

/** Opened in the system's browser, where the user can keep them beside the editor. */
export const open_url_filter = ['https://help.tavlon.example/'];

/** The page asks the content-delivery store for these; the program brings them along. */
export const local_copies: [url: string, folder: string][] = [
  ['https://ocean.tavlon.example/tavlon/midi/', `${EDITOR}offline/tavlon/midi/`],
];
