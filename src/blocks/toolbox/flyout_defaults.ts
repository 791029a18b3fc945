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

/** Writes the place into blocks of the toolbox; tells whether there were any that take it. */
export function set_flyout_block_defaults(blocks: Iterable<Element>): boolean {
  const place = current_place();
  const moving = [...blocks].filter((block) => MOVING_BLOCKS.includes(block.getAttribute('type') ?? ''));
  if (!place || moving.length === 0) return false;
  for (const block of moving) {
    // Each place would make another block to keep.
    block.setAttribute('uncache', 'true');
    for (const axis of AXES) {
      const field = block.querySelector(`value[name="${axis}"] field`);
      if (field) field.textContent = String(place[axis]);
    }
  }
  return true;
}

/** Follows the actor, in the open flyout too. */
function follow_actor() {
  const toolbox = Plyk.mainWorkspace?.get_toolbox();
  if (!toolbox) return;
  const has_moving_blocks = toolbox.items.filter(({ blocks }) => set_flyout_block_defaults(blocks));
  const open = toolbox.get_selected();
  if (open && has_moving_blocks.includes(open)) toolbox.refresh_selection();
}

/** For as long as the page lives. */
export function subscribe_flyout_defaults() {
  let shown = current_place();
  app_store.subscribe(() => {
    const place = current_place();
    if (place?.x === shown?.x && place?.y === shown?.y) return;
    shown = place;
    follow_actor();
  });
}
