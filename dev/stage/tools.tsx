import { v4 as new_id } from 'uuid';
import { app_store } from '#app/store/app_store.ts';
import { record_defaults as defaults } from '#coll';
import { project_doc_ops } from '#document/edit/project_doc_ops.ts';
import { connect_editor_parts } from '#document/editor_parts.ts';
import { open_document } from '#document/open_document.ts';
import type { VariableRecord } from '#document/project_document.ts';
import { action_set_grid_visible, action_set_socket_status } from '#document/theatre/theatre_actions.ts';
import { action_set_run_state, RunType } from '#runtime/control/run_state.ts';
import { get_stage_facade } from '#stage/facade/stage_facade.ts';
import { show_ask_wrap } from '#stage/panel/question_state.ts';
import { ensure_timer_widget } from '#stage/panel/timer_widget_sync.ts';
import { ActorDialogKind } from '#stage/widgets/actor_bubble.ts';
import { stage_bench } from './measure.ts';

const stage = get_stage_facade();
/** For the console, and for tests that drive this page. */
Object.assign(window, { stage, project_doc_ops, open_document, stage_bench });

let is_running = false;
connect_editor_parts({ runtime: { is_running: () => is_running, lists_get: (id) => lists[id] } });
const lists: Record<string, unknown[]> = {};

function add_variable(props: Partial<VariableRecord>) {
  const id = new_id();
  project_doc_ops.variable.add_variable({
    id,
    ...defaults.variable(),
    name: `variable ${Object.keys(open_document().variables).length + 1}`,
    position: stage.get_next_cv_position(),
    ...props,
  });
}

const first_actor = () => stage.core.actors.get_actor_ids()[0] ?? '';

function reshape(width: number, height: number) {
  stage.renderer_resize(width, height);
  stage.view_resize(width, height);
}

/** Every actor turns and walks, and comes back from the edges. */
function walk() {
  for (const actor of stage.core.data.actors.values()) {
    actor.move_forward(4);
    actor.bounce_if_collision_with_edge();
  }
}

function start() {
  is_running = true;
  app_store.dispatch(action_set_run_state(RunType.global));
  stage.run();
  stage.core.add_rendering_update_listener(walk);
}

function stop() {
  is_running = false;
  stage.core.remove_rendering_update_listener(walk);
  stage.pause();
  stage.core.components.get_stage_dialog().hide();
  app_store.dispatch(action_set_run_state(RunType.stop));
  stage.load_stage_from_state();
}

const say = (text: string, kind: ActorDialogKind) => {
  stage.core.components.get_actor_dialog_manager().load_actor_dialog(first_actor(), text, kind);
  stage.core.render();
};

const tools: Record<string, () => void> = {
  Start: start,
  Stop: stop,
  Grid: () =>
    app_store.dispatch(action_set_grid_visible({ grid_visible: !app_store.get_state().theatre_state.grid_visible })),
  Timer: ensure_timer_widget,
  Variable: () => add_variable({}),
  'Score, life, time, coin': () => {
    for (const theme of ['score', 'HP', 'clock', 'coin', 'pure']) add_variable({ theme, value: 42 });
  },
  'Empty list': () => add_variable({ type: 'list', value: [], name: 'list' }),
  'List of ten': () =>
    add_variable({ type: 'list', value: Array.from({ length: 10 }, (_, i) => `value ${i + 1}`), name: 'list' }),
  Say: () => say('Hello! I am Velmora, and this is my paper theatre.', ActorDialogKind.SAYING),
  Think: () => say('Where is the moon?', ActorDialogKind.THINKING),
  'Say nothing': () => {
    stage.core.components.get_actor_dialog_manager().destroy_all_actor_dialogs();
    stage.core.render();
  },
  Dialog: () => {
    const dialog = stage.core.components.get_stage_dialog();
    dialog.show_stage_dialog(first_actor(), 'Velmora', 'Once upon a time there was a moth.', true);
    dialog.show_stage_dialog(first_actor(), 'Velmora', 'It loved the moon.', false, () => dialog.hide());
  },
  Ask: () => show_ask_wrap((answer) => say(`You said ${answer}.`, ActorDialogKind.SAYING), 'What is your name?'),
  'Connection lost': () => app_store.dispatch(action_set_socket_status('disconnect')),
  'Connection back': () => app_store.dispatch(action_set_socket_status('reconnect')),
  Portrait: () => reshape(620, 900),
  Landscape: () => reshape(960, 720),
  'Small view': () => stage.view_resize(449, 652),
};

export const Tools = () => (
  <div className="stage-tools">
    {Object.entries(tools).map(([name, use]) => (
      <button key={name} type="button" onClick={use}>
        {name}
      </button>
    ))}
  </div>
);
