import type { TavlonStage } from '#stage/tavlon_stage.ts';
import { ActorDialogKind } from '#stage/widgets/actor_bubble.ts';
import { type DomainFunction, text_of } from '#vorn';
import type { FunctionParts, FunctionTable } from '../function_parts.ts';
import { get_running_actor } from '../stage_targets.ts';

/** A bubble holds no more characters. */
const MAX_LENGTH = 90;

/** Shows what an actor says, in place of what it said before. */
export function show_bubble({ components }: TavlonStage, actor_id: string, value: unknown, kind: ActorDialogKind) {
  const text = text_of(value);
  const shown = text.length > MAX_LENGTH ? `${text.slice(0, MAX_LENGTH)}...` : text;
  components.get_actor_dialog_manager().load_actor_dialog(actor_id, shown, kind);
}

export function remove_bubble({ components }: TavlonStage, actor_id: string) {
  components.get_actor_dialog_manager().destroy_actor_dialog(actor_id);
}

/** What actors say and think. */
export function bubble_domain_functions({ stage }: FunctionParts): FunctionTable {
  const say =
    (is_lasting: boolean): DomainFunction =>
    ({ type, text, time }, interpreter_id, entity_id, { runtime_manager }) => {
      if (!get_running_actor(stage, entity_id)) return;
      const kind = type === 'say' ? ActorDialogKind.SAYING : ActorDialogKind.THINKING;
      const on_start = () => show_bubble(stage, entity_id, text, kind);
      if (is_lasting || time === Infinity) on_start();
      else if (typeof time === 'number' && !Number.isNaN(time)) {
        const on_end = () => remove_bubble(stage, entity_id);
        runtime_manager.add_task({
          entity_id,
          interpreter_id,
          lifetime: 1000 * time,
          blocking: true,
          on_start,
          on_end,
        });
      }
    };
  return {
    self_dialog: say(false),
    self_dialog_wait: say(true),
  };
}
