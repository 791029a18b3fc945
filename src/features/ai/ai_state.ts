/*
 * Keeps what the stage's AI windows show, apart from the learning itself. The auto player's
 * controller sends its progress here through its host and reads is_quick_mode back, while the
 * overlays decide from model_panel, is_panel_closed and diagrams whether they are shown. Hiding a
 * window and clearing it are different steps: hiding remembers the choice, clearing forgets it for
 * the next run.
 */
import { create_action, create_reducer } from '#app/store/actions.ts';
import type { Progress } from './auto_player/auto_controller.ts';
import type { TrainingReport } from './classifier/machine_learning.ts';

/** What the stage shows of the learning that programs do, and the matrices that they learn from. */
type AIState = {
  /** The auto player's panel. */
  model_panel?: Progress;
  /**
   * Kept apart from model_panel, so that progress can go on arriving without opening a panel that
   * the user has closed.
   */
  is_panel_closed: boolean;
  /**
   * While this is set, the last actor alive is ended after a second, and scores are marked as cut
   * short.
   */
  is_quick_mode: boolean;
  /** A window for each classifier that has been trained in this run. */
  diagrams: TrainingReport[];
  /** Ids of the models whose window the user has closed. */
  hidden_models: string[];
  matrices: { id: string; name: string }[];
};

export const action_show_model_panel = create_action<Progress>('ai/show_model_panel');
export const action_update_model_panel = create_action<Progress>('ai/update_model_panel');
export const action_close_model_panel = create_action('ai/close_model_panel');
export const action_clear_model_panel = create_action('ai/clear_model_panel');
export const action_set_quick_mode = create_action<boolean>('ai/set_quick_mode');
export const action_update_diagram = create_action<TrainingReport>('ai/update_diagram');
export const action_hide_diagram = create_action<string>('ai/hide_diagram');
export const action_clear_diagrams = create_action('ai/clear_diagrams');
export const action_set_matrices = create_action<AIState['matrices']>('ai/set_matrices');

const initial: AIState = {
  is_panel_closed: false,
  is_quick_mode: false,
  diagrams: [],
  hidden_models: [],
  matrices: [],
};

export const ai_state = create_reducer(initial, (on) => {
  // Quick mode carries over when the panel before had the same algorithm. From "evolution" to
  // "evolution" it stays on; a change to "backPropagation", or no panel before, turns it off.
  on(action_show_model_panel, (state, model_panel) => ({
    ...state,
    model_panel,
    is_panel_closed: false,
    is_quick_mode: state.is_quick_mode && state.model_panel?.algorithm === model_panel.algorithm,
  }));
  on(action_update_model_panel, (state, model_panel) => ({ ...state, model_panel }));
  on(action_close_model_panel, (state) => ({ ...state, is_panel_closed: true }));
  on(action_clear_model_panel, (state) => ({ ...state, model_panel: undefined, is_quick_mode: false }));
  on(action_set_quick_mode, (state, is_quick_mode) => ({ ...state, is_quick_mode }));
  // A report replaces the one with its id in place, so the windows keep their order. With ids [a,
  // b], a report for b goes to index 1 and one for c is appended. The test for a negative index
  // matters, as with(-1) would overwrite the last report.
  on(action_update_diagram, (state, report) => {
    const index = state.diagrams.findIndex(({ id }) => id === report.id);
    return { ...state, diagrams: index < 0 ? [...state.diagrams, report] : state.diagrams.with(index, report) };
  });
  on(action_hide_diagram, (state, id) => ({
    ...state,
    diagrams: state.diagrams.filter((diagram) => diagram.id !== id),
    hidden_models: [...state.hidden_models, id],
  }));
  // Forgetting the hidden ids as well lets their windows open again in the next run.
  on(action_clear_diagrams, (state) => ({ ...state, diagrams: [], hidden_models: [] }));
  on(action_set_matrices, (state, matrices) => ({ ...state, matrices }));
});
