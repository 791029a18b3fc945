/**
 * The one block workspace and whose scripts it shows. The scripts are in the project document, which follows every
 * edit; what is kept here is where each entity was scrolled to and its undo history.
 */
import { get_select_workspace_service } from '#app/events/service_bus.ts';
import { app_store } from '#app/store/app_store.ts';
import { is_typing } from '#app/utils/finish_typing.ts';
import { action_set_workspace_user } from '#blocks/engine/workspace/workspace_ui_state.ts';
import { refresh_toolbox } from '#blocks/toolbox/toolbox_builder.ts';
import { disable_flyouts } from '#blocks/toolbox/toolbox_column.ts';
import { editor_parts } from '#document/editor_parts.ts';
import type { Point } from '#document/project_document.ts';
import { Plyk, type WorkspaceSvg } from '#plyk';
import { register_ws_pre_paste } from '../arrivals/clipboard_parts.ts';
import { show_scripts } from './fit_scripts.ts';
import { make_injection_options } from './injection_options.ts';
import { set_undo_redo_stacks } from './undo_redo.ts';
import { forget_steps_of, get_workspace_data, WorkspaceData, type WorkspaceScope } from './workspace_data.ts';
import { get_stored_scripts } from './workspace_ot_adapter.ts';
import { apply_flyout_auto_close_setting } from './workspace_preferences.ts';

/** From this many blocks on, a word of patience is shown while they are built. */
const MANY_BLOCKS = 1000;
/** Ms that the browser gets to show it. */
const TIME_TO_SHOW = 200;

/** Where an entity's scripts open that was never scrolled. */
const START: Point = { x: 100, y: 100 };

type NewWorkspace = { id: string; scope: WorkspaceScope; workspace_offset?: Point };

class WorkspacePanel {
  private current: WorkspaceData | undefined;
  private waiting: ReturnType<typeof setTimeout> | undefined;
  private readonly inject_listeners: ((workspace: WorkspaceSvg) => void)[] = [];

  // The drawn workspace

  /** Draws the workspace into the page. It shows no scripts until an entity is selected. */
  inject(id?: string) {
    this.current = undefined;
    const workspace = Plyk.inject('#workspace', make_injection_options(id));
    // Colours of the page, so that the paper follows its theme.
    workspace.get_grid()?.set_color('var(--grid-line)', 'var(--grid-strong-line)');
    workspace.svg_root.setAttribute('enable-animation', 'true');
    apply_flyout_auto_close_setting();
    register_ws_pre_paste(workspace);
    for (const listener of this.inject_listeners) listener(workspace);
  }

  /** For what every new workspace needs: the language and the shape of the blocks bring one. */
  on_inject(listener: (workspace: WorkspaceSvg) => void) {
    this.inject_listeners.push(listener);
    if (Plyk.mainWorkspace) listener(Plyk.mainWorkspace);
  }

  // The entities

  get_workspaces_by_id(entity_id: string) {
    return get_workspace_data().get(entity_id);
  }

  get_current_workspace_data() {
    return this.current;
  }

  get_current_scope() {
    return this.current?.scope;
  }

  add_workspace({ id, scope, workspace_offset }: NewWorkspace): WorkspaceData | undefined {
    if (get_workspace_data().has(id)) return undefined;
    const added = new WorkspaceData(id, scope, workspace_offset);
    get_workspace_data().set(id, added);
    return added;
  }

  remove_workspace_by_id(entity_id: string) {
    editor_parts.block_errors.hide_block_error();
    get_workspace_data().delete(entity_id);
  }

  /** Forgets every entity: another project comes. */
  clear() {
    clearTimeout(this.waiting);
    this.close_editors();
    get_workspace_data().clear();
    this.current = undefined;
    Plyk.events.without(() => Plyk.mainWorkspace?.clear());
  }

  /** Forgets what could be undone: somebody else has changed the scripts, or only these blocks and notes. */
  reset_workspace_stack(entity_id: string, changed_ids?: string[]) {
    const data = get_workspace_data().get(entity_id);
    if (!data) return;
    if (changed_ids) {
      forget_steps_of(entity_id, changed_ids);
    } else {
      data.undo_stack = [];
      data.redo_stack = [];
    }
    if (data === this.current) set_undo_redo_stacks(data.undo_stack, data.redo_stack);
  }

  // Showing scripts

  /** Shows an entity's scripts. `with_loading` says so while there are many; the entity asked for last is shown. */
  select_workspace_by_id(entity_id: string, { with_loading = false } = {}) {
    clearTimeout(this.waiting);
    this.show_loading(false);
    const data = get_workspace_data().get(entity_id);
    if (!data || data === this.current) return;
    const block_count = Object.keys(get_stored_scripts(entity_id)?.blocks ?? {}).length;
    if (!with_loading || block_count < MANY_BLOCKS) {
      this.select_workspace(data);
      return;
    }
    Plyk.utils.hide_chaff();
    this.show_loading(true);
    this.waiting = setTimeout(() => {
      try {
        this.select_workspace(data);
      } catch (error) {
        console.error(error);
      } finally {
        this.show_loading(false);
      }
    }, TIME_TO_SHOW);
  }

  private show_loading(on: boolean) {
    document.getElementById('blockly_loading')?.classList.toggle('shown', on);
  }

  /** Whatever is being typed or dragged still belongs to the scripts shown. */
  private close_editors() {
    Plyk.mainWorkspace?.gesture.cancel();
    Plyk.widget_div.hide();
  }

  private select_workspace(data: WorkspaceData) {
    const workspace = Plyk.mainWorkspace;
    if (!workspace) return;
    editor_parts.run_control.end_debug();
    this.close_editors();
    this.save_blocks();
    try {
      // Nobody may take what comes and goes now for edits.
      Plyk.events.without(() => this.put_in_place(data, workspace));
    } finally {
      editor_parts.block_errors.hide_block_error();
      get_select_workspace_service().dispatch_all();
    }
  }

  private put_in_place(data: WorkspaceData, workspace: WorkspaceSvg) {
    try {
      this.build_scripts_of(data, workspace);
    } finally {
      const { x, y } = data.workspace_offset ?? START;
      workspace.scroll_back_to(x, y);
      if (!data.has_fitting_offset) show_scripts(workspace);
      data.has_fitting_offset = true;
      set_undo_redo_stacks(data.undo_stack, data.redo_stack);
      this.current = data;
      refresh_toolbox();
    }
  }

  private build_scripts_of({ entity_id }: WorkspaceData, workspace: WorkspaceSvg) {
    workspace.clear();
    const scripts = get_stored_scripts(entity_id);
    if (scripts) Plyk.json.json_to_workspace(scripts, workspace);
  }

  /** The drawn workspace goes; whatever is being edited in it is finished first. */
  leave() {
    clearTimeout(this.waiting);
    this.show_loading(false);
    this.close_editors();
    this.save_blocks();
    this.current = undefined;
  }

  /** What the view shows of an entity's scripts when it comes to them next, in workspace units. */
  get_next_view(entity_id: string) {
    const { x, y } = get_workspace_data().get(entity_id)?.workspace_offset ?? START;
    const scale = Plyk.mainWorkspace?.get_scale() ?? 1;
    const { width, height } = Plyk.mainWorkspace?.get_view() ?? { width: 0, height: 0 };
    return { left: -x / scale, top: -y / scale, right: (width - x) / scale, bottom: (height - y) / scale };
  }

  /** The next view of an entity's scripts begins at a place. */
  set_next_view(entity_id: string, { x: left, y: top }: Point) {
    const data = get_workspace_data().get(entity_id);
    const scale = Plyk.mainWorkspace?.get_scale() ?? 1;
    if (data) data.workspace_offset = { x: -left * scale, y: -top * scale };
  }

  /** Remembers where the entity shown is scrolled to. Its blocks are in the document already. */
  save_blocks() {
    if (this.current) this.current.workspace_offset = Plyk.mainWorkspace?.scroll_xy;
  }

  /** Rebuilds the scripts shown: the document has other ones. */
  refresh_workspace_from_doc() {
    const { current } = this;
    const workspace = Plyk.mainWorkspace;
    if (workspace && current) Plyk.events.without(() => this.build_scripts_of(current, workspace));
  }

  /** While a co-editor holds the scripts, they can be looked at only, and the holder is named. */
  lock_workspace_block(locked: boolean, user_id?: string) {
    const workspace = Plyk.mainWorkspace;
    if (locked) {
      workspace?.gesture.cancel();
      // Whoever types finishes the word: it goes with what the holder does.
      if (!is_typing()) Plyk.widget_div.hide();
    }
    workspace?.select(null);
    workspace?.svg_group.classList.toggle('disable-workspace', locked);
    disable_flyouts(locked);
    const user_list = locked && user_id ? [user_id] : [];
    app_store.dispatch(action_set_workspace_user({ show_user_list: locked, user_list }));
  }
}

export const workspace_panel = new WorkspacePanel();
const get_workspace_panel = () => workspace_panel;

// Tools beside the page ask for it.
Object.assign(globalThis, { get_workspace_panel });
