/*
 * Keeps what the cloud manager shows: the listed works, the account's totals and the details of
 * the selected work. Some actions only ask for data, others carry an answer into the reducer, and
 * `fetch_project_info` both asks and selects. Since answers may come late or out of order, the
 * reducer checks that a work is still selected or listed before it writes details or changes to
 * it.
 */
import { assign_state, create_action, create_reducer } from '#app/store/actions.ts';

/** `n_variables` is the capacity that the work takes. */
export type CloudProjectEntry = { id: number | string; preview: string; name: string; n_variables: number };

export type DashboardWorkInfo = Omit<CloudProjectEntry, 'id'> & {
  n_public_variables: number;
  n_private_variables: number;
  n_public_lists: number;
  /** Those who have stored a private value. */
  n_players: number;
  total_private_variables: number;
};

/**
 * Partial, because an answer may bring just some of the totals; the reducer keeps the old value of
 * those left out.
 */
export type DashboardSummary = Partial<
  Record<
    'n_works' | 'n_public_variables' | 'n_private_variable' | 'n_public_lists' | 'n_used' | 'total_capacity',
    number
  >
>;

/**
 * Serves as the initial state, as the state after clearing and as the source of the state's type.
 */
const empty = {
  /** By "id-" and the work's id: plain numbers as keys would lose their order. */
  cloud_projects: {} as Record<string, CloudProjectEntry>,
  cloud_projects_num: 0,
  public_var_total_num: 0,
  private_var_total_num: 0,
  public_list_total_num: 0,
  server_space: 0,
  total_capacity: 0,
  selected_project_id: '',
  /** Of the selected work, once it has come. */
  work_info: undefined as DashboardWorkInfo | undefined,
};
export type CloudManagerState = typeof empty;

const action = <P = void>(name: string) => create_action<P>(`cloud_manager_dialog/${name}`);

/** Also selects the work. */
export const fetch_project_info = action<string>('fetch_project_info');
export const fetch_summary_info = action('fetch_summary_info');
export const summary_info_correction = action('summary_info_correction');
export const action_delete_private_variables_data = action<string>('action_delete_private_variables_data');
export const action_set_project_list = action<CloudProjectEntry>('action_set_project_list');
/** Changes only these fields, and only of a work that is listed: the answer may come after the dialog has closed. */
export const action_update_project = action<Partial<CloudProjectEntry> & { id: string }>('action_update_project');
/**
 * The id travels beside the details, which have none, so that the reducer can tell whose they are.
 */
export const action_set_work_info = action<{ id: string; info: DashboardWorkInfo }>('action_set_work_info');
export const action_set_summary_info = action<DashboardSummary>('action_set_summary_info');
export const action_clear_dashboard = action('action_clear_dashboard');

/**
 * Adds an entry or replaces it whole. A replaced key keeps its place in the object, so the open
 * work, listed first, stays first when a page brings it again.
 */
const with_project = (state: CloudManagerState, entry: CloudProjectEntry) => ({
  ...state,
  cloud_projects: { ...state.cloud_projects, [`id-${entry.id}`]: entry },
});

export const cloud_manager_state = create_reducer(empty, (on) => {
  // Selecting the same work again keeps its details on screen while they are fetched anew. Another
  // selection drops them, or the old numbers would stand under the new work.
  on(fetch_project_info, (state, id) =>
    id === state.selected_project_id ? state : { ...state, selected_project_id: id, work_info: undefined },
  );
  // Drops an answer that was overtaken: with '1' and then '2' selected, the late details of '1'
  // change nothing.
  on(action_set_work_info, (state, { id, info }) =>
    id === state.selected_project_id ? { ...state, work_info: info } : state,
  );
  on(action_set_project_list, with_project);
  on(action_update_project, (state, patch) => {
    // The key is the same for a number and a string: 7 and '7' both give `id-7`.
    const entry = state.cloud_projects[`id-${patch.id}`];
    return entry ? with_project(state, { ...entry, ...patch }) : state;
  });
  // `??` lets a zero from the answer through and falls back only where a field is missing. The
  // used space is held at zero or above, so an `n_used` of -5 is stored as 0.
  on(action_set_summary_info, (state, summary) =>
    assign_state(state, {
      cloud_projects_num: summary.n_works ?? state.cloud_projects_num,
      public_var_total_num: summary.n_public_variables ?? state.public_var_total_num,
      private_var_total_num: summary.n_private_variable ?? state.private_var_total_num,
      public_list_total_num: summary.n_public_lists ?? state.public_list_total_num,
      server_space: Math.max(summary.n_used ?? state.server_space, 0),
      total_capacity: summary.total_capacity ?? state.total_capacity,
    }),
  );
  // Takes the selection and the details away along with the list and the totals.
  on(action_clear_dashboard, () => empty);
});
