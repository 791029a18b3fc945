/** Blocks and notes that are dragged out of the workspace onto another actor's card are copied to its scripts. */

import { report_click } from '#app/reports/analytics.ts';
import { app_store } from '#app/store/app_store.ts';
import { collect_belongings, settle_belongings } from '#blocks/engine/arrivals/belongings.ts';
import { receive_scripts } from '#blocks/engine/arrivals/receive_scripts.ts';
import { move_to_free_place } from '#blocks/engine/arrivals/script_places.ts';
import { workspace_panel } from '#blocks/engine/workspace/workspace_panel.ts';
import { refresh_toolbox_selection } from '#blocks/toolbox/toolbox_builder.ts';
import { project_doc_ops } from '#document/edit/project_doc_ops.ts';
import { is_held_by_other } from '#document/entities/workspace_lock.ts';
import { project_doc_adapter } from '#document/store/project_doc_store.ts';
import { get_scene_id_by_entity_id } from '#document/theatre/theatre_selectors.ts';
import { type BlockDataJson, EndDragEvent, I, Plyk, StartDragEvent } from '#plyk';

const CARD = '.entity';
const GLOW_TIME = 750;

/** A block out of the toolbox has no place yet: it is still where that stands. */
type Dragged = { data: BlockDataJson; colour: string; has_place: boolean };

/** A copy with ids of its own. */
function copy_element(id: string, has_place: boolean): Dragged | undefined {
  const workspace = Plyk.mainWorkspace;
  const block = workspace?.get_block_by_id(id);
  const note = workspace?.get_comment_by_id(id);
  const data = block ? Plyk.json.block_to_json(block) : note ? Plyk.json.comment_to_json(note) : undefined;
  const colour = block?.get_colour() ?? 'var(--tint-strong)';
  return data && { data: Plyk.json.reset_element_ids(data), colour, has_place };
}

/** The card of another actor or scene, if its scripts are free. */
function get_open_card(x: number, y: number) {
  const card = document.elementFromPoint(x, y)?.closest<HTMLElement>(CARD);
  const id = card?.dataset.entityId;
  if (!card || !id || id === app_store.get_state().theatre_state.current_entity) return undefined;
  return is_held_by_other(id) ? undefined : { card, id };
}

function add_scripts(entity_id: string, { data, has_place }: Dragged) {
  const present = project_doc_adapter.getWorkspaceDataJsonById(entity_id);
  if (!present) return;
  const scene_id = get_scene_id_by_entity_id(app_store.get_state().theatre_state, entity_id);
  const received = receive_scripts(settle_belongings(data, collect_belongings(data), entity_id), scene_id);
  // In what is seen when somebody goes there.
  const view = workspace_panel.get_next_view(entity_id);
  const { scripts, next_view } = move_to_free_place(received, present, view, has_place);
  if (next_view) workspace_panel.set_next_view(entity_id, next_view);
  project_doc_ops.block.copy_workspace_data_action(entity_id, scripts);
  report_click('积木-复制积木到角色');
  refresh_toolbox_selection();
}

/** While something is dragged in the workspace, the card under the pointer says that it would take it. */
function follow_drag(element_id: string, is_from_flyout: boolean) {
  const listening = new AbortController();
  const options = { signal: listening.signal, capture: true };
  let target: ReturnType<typeof get_open_card>;
  const point_at = (next?: typeof target) => {
    if (next?.card === target?.card) return;
    target?.card.classList.remove('takes-block');
    next?.card.classList.add('takes-block');
    target = next;
  };
  window.addEventListener('pointermove', ({ clientX, clientY }) => point_at(get_open_card(clientX, clientY)), options);

  return (is_dropped: boolean) => {
    listening.abort();
    const dropped_on = is_dropped ? target : undefined;
    const dragged = dropped_on && copy_element(element_id, !is_from_flyout);
    point_at();
    if (!dragged) return;
    // First the original goes back to its place.
    queueMicrotask(() => {
      add_scripts(dropped_on.id, dragged);
      dropped_on.card.animate([{ background: dragged.colour }, {}], GLOW_TIME);
    });
  };
}

export function take_dropped_scripts() {
  workspace_panel.on_inject((workspace) => {
    let end: ReturnType<typeof follow_drag> | undefined;
    workspace.add_event_listener(I.BlockEventType.START_DRAG, (event) => {
      if (event instanceof StartDragEvent) end = follow_drag(event.block_id ?? '', event._is_from_flyout);
    });
    workspace.add_event_listener(I.BlockEventType.END_DRAG, (event) => {
      if (event instanceof EndDragEvent) end?.(!event.is_cancelled);
    });
  });
}
