/** Blocks in the flyout that start where the current actor is, so that taken into a script they move it nowhere yet. */
import { app_store } from '#app/store/app_store.ts';
import { project_doc_adapter } from '#document/store/project_doc_store.ts';
import { Plyk } from '#plyk';

const MOVING_BLOCKS = ['self_move_to', 'self_glide_to'];
type Axis = 'x' | 'y';
const AXES: Axis[] = ['x', 'y'];

/** Whole numbers; nothing while a scene is edited, which has no place. */
function current_place(): Record<Axis, number> | undefined {
  const actor = project_doc_adapter.getDoc()?.theatre.actors[app_store.get_state().theatre_state.current_entity];
  // Adding 0 turns -0 into 0.
  return actor && { x: Math.round(actor.x) + 0, y: Math.round(actor.y) + 0 };
}

/** Writes the place into blocks that are about to be shown. */
export function set_flyout_block_defaults(blocks: Iterable<Element>) {
  const place = current_place();
  if (!place) return;
  for (const block of blocks) {
    if (!MOVING_BLOCKS.includes(block.getAttribute('type') ?? '')) continue;
    for (const axis of AXES) {
      const field = block.querySelector(`value[name="${axis}"] field`);
      if (field) field.textContent = String(place[axis]);
    }
  }
}

/** The same for the blocks that the open flyout shows. */
export function refresh_flyout_defaults() {
  const flyout = Plyk.mainWorkspace?.get_toolbox()?.flyout;
  const place = flyout?.is_visible() ? current_place() : undefined;
  if (!flyout || !place) return;
  for (const block of flyout.workspace.get_top_blocks()) {
    if (!MOVING_BLOCKS.includes(block.type)) continue;
    for (const axis of AXES) block.get_input_target_block(axis)?.set_field_value('NUM', String(place[axis]));
  }
}

/** Follows the actor, and the choice of another one, for as long as the page lives. */
export function subscribe_flyout_defaults() {
  let shown = current_place();
  app_store.subscribe(() => {
    const place = current_place();
    if (place?.x === shown?.x && place?.y === shown?.y) return;
    shown = place;
    refresh_flyout_defaults();
  });
}
