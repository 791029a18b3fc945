import { is_text_field } from '#app/utils/elements.ts';
import { project_doc_ops } from '#document/edit/project_doc_ops.ts';
import { editor_parts, is_program_running } from '#document/editor_parts.ts';
import { project_doc_adapter } from '#document/store/project_doc_store.ts';
import { is_covered } from '#ui_kit/keep_focus.ts';
import type { TavlonStage } from '../tavlon_stage.ts';

const STEPS: Record<string, { x: number; y: number }> = {
  ArrowUp: { x: 0, y: 1 },
  ArrowDown: { x: 0, y: -1 },
  ArrowLeft: { x: -1, y: 0 },
  ArrowRight: { x: 1, y: 0 },
};

/**
 * The arrow keys move the framed actor by one, as long as the last click of the page was on the stage. One in a running
 * program is the program's: its keys may still be held when it ends.
 */
export function listen_to_arrow_keys({ components }: TavlonStage) {
  let is_stage_clicked = false;
  window.addEventListener(
    'pointerdown',
    ({ target }) => {
      is_stage_clicked =
        !editor_parts.run_control.is_at_work() &&
        target instanceof Element &&
        target.closest('#theater-panel') !== null;
    },
    true,
  );
  window.addEventListener('keydown', (event) => {
    // Whoever goes on by it means the toolbox or a slider with the arrows.
    if (event.key === 'Tab') is_stage_clicked = false;
    const step = STEPS[event.key];
    if (!step || !is_stage_clicked || is_text_field(event.target) || is_program_running()) return;
    if (is_covered(document.querySelector('#theater-panel'))) return;
    const id = components.get_editor().get_target_id();
    const actor = id === undefined ? undefined : project_doc_adapter.getDoc()?.theatre.actors[id];
    if (!actor) return;
    event.preventDefault(); // the page does not scroll
    project_doc_ops.actor.set_actor_props(actor.id, { x: actor.x + step.x, y: actor.y + step.y });
  });
}
