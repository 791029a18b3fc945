import { is_number } from '#app/utils/numbers.ts';
import type { StageActor } from '#stage/actors/stage_actor.ts';
import type { TavlonStage } from '#stage/tavlon_stage.ts';
import { ActorDialogKind } from '#stage/widgets/actor_bubble.ts';
import { text_of } from '#vorn';
import type { FunctionParts, FunctionTable } from '../function_parts.ts';
import { get_running_actor } from '../stage_targets.ts';

/** A bubble holds no more characters. */
const MAX_LENGTH = 90;

/** What each actor has said last. */
const last_words = new WeakMap<StageActor, symbol>();

/**
 * Shows what an actor says, in place of what it said before. The returned function takes these words away, and none that
 * have taken their place.
 */
function show_bubble(
  stage: TavlonStage,
  actor: StageActor,
  value: unknown,
  kind: ActorDialogKind,
  on_unseen?: () => void,
): () => void {
  const text = text_of(value);
  const shown = text.length > MAX_LENGTH ? `${text.slice(0, MAX_LENGTH)}...` : text;
  const words = Symbol('words');
  last_words.set(actor, words);
  stage.components.get_actor_dialog_manager().load_actor_dialog(actor.id, shown, kind, on_unseen);
  return () => {
    if (last_words.get(actor) === words) remove_bubble(stage, actor.id);
  };
}

/**
 * Shows a question in a bubble as long as all of it can be read there, and otherwise above the answer. `open` shows the
 * answer below a text, and is called again when the question moves there.
 */
export function ask_question(stage: TavlonStage, actor: StageActor, question: string, open: (above: string) => void) {
  if (!question || question.length > MAX_LENGTH || !actor.is_on_show()) {
    open(question);
    return;
  }
  open('');
  const take_back = show_bubble(stage, actor, question, ActorDialogKind.SAYING, () => {
    take_back();
    open(question);
  });
}

export function remove_bubble({ components }: TavlonStage, actor_id: string) {
  components.get_actor_dialog_manager().destroy_actor_dialog(actor_id);
}

const kind_of = (type: unknown) => (type === 'say' ? ActorDialogKind.SAYING : ActorDialogKind.THINKING);

/** What actors say and think. */
export const bubble_domain_functions = ({ stage }: FunctionParts): FunctionTable => ({
  self_dialog({ type, text, time }, interpreter_id, entity_id, { runtime_manager }) {
    const actor = get_running_actor(stage, entity_id);
    if (!actor || !is_number(time)) return;
    const fall_silent = show_bubble(stage, actor, text, kind_of(type));
    if (time === Infinity) return;
    const lock = runtime_manager.get_thread_lock(entity_id, interpreter_id);
    // Whoever stops the script, or leaves its scene, ends the words too.
    lock.on_abandoned(fall_silent);
    const on_end = () => {
      fall_silent();
      lock.stop();
    };
    runtime_manager.add_task({ entity_id, interpreter_id, lifetime: 1000 * time, blocking: false, on_end });
  },
  self_dialog_wait({ type, text }, _interpreter_id, entity_id) {
    const actor = get_running_actor(stage, entity_id);
    if (actor) show_bubble(stage, actor, text, kind_of(type));
  },
});
