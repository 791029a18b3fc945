export const running_loads: {
  /** The load that is being fetched, checked and asked about. A later one takes its place at once. */
  preparing?: AbortController;
  /** The load that is replacing the open project. A later one takes its place only when that can be opened. */
  replacing?: AbortController;
} = {};

/** The open project has not all its parts yet. */
export const is_project_loading = () => running_loads.replacing !== undefined;
