/** What the main process and the editor's page say to each other. Both sides are written against these types. */

/** Main process to page. */
export type PageMessages = {
  /** A project or package to open; at start-up the page picks it up when it opens its first project. */
  'open-file': [path: string, is_startup: boolean];
  /** The window was asked to close. The page answers with "app-quit" when nothing would be lost. */
  'close-window': [{ platform: string }];
};

/** Page to main process. */
export type MainMessages = {
  /** From now on the page is asked before the window closes. */
  'change-will-quit': [];
  'app-quit': [];
  'open-url': [url: string];
  'download-url': [url: string];
  forget_lvmi_token: [];
};

/** Page to main process, with an answer. */
export type MainRequests = {
  download: { ask: [file: { name: string; content: string }]; answer: { canceled: boolean; filePath?: string } };
  init_server_socket: { ask: []; answer: { is_success: boolean; port?: string } };
  get_lvmi_token: { ask: []; answer: string | undefined };
};

export type IpcRenderer = {
  send<C extends keyof MainMessages>(channel: C, ...payload: MainMessages[C]): void;
  on<C extends keyof PageMessages>(channel: C, listener: (...payload: PageMessages[C]) => void): void;
  invoke<C extends keyof MainRequests>(channel: C, ...ask: MainRequests[C]['ask']): Promise<MainRequests[C]['answer']>;
};

/** Answers the synchronous channel "file", which carries the name of an `FsHelper` method and its arguments. */
export type FileAnswer = { value?: unknown; error?: string };

/** The files on this machine: one project file whose path is remembered, and others by their paths. */
export type FsHelper = {
  /** After the file was read or written: the open project has its content. */
  set_path(path: string): void;
  /** The remembered path; empty when there is none. */
  get_path(): string;
  clear_path(): void;
  exists(path: string): boolean;
  write_file(path: string, text: string): void;
  /** Whether somebody else has written a project's file since its content was read or written here. */
  has_changed(path: string): boolean;
  get_file_name(): string;
  get_dir_path(): string;
  /** Renames the remembered file in its folder and remembers its new path. Throws when another file has that name. */
  rename_file(new_name: string): string;
  read_file(path: string): string;
};
