import type { FunctionParts, FunctionTable } from '../function_parts.ts';
import { get_scene_id_of } from '../stage_targets.ts';

/** A message stays within the scene of whoever sends it. */
export function broadcast_domain_functions({ vorn, stage }: FunctionParts): FunctionTable {
  const in_scene = (message: unknown, entity_id: string) => `${message}${get_scene_id_of(stage, entity_id) ?? ''}`;
  return {
    broadcast_input: ({ MESSAGE }) => MESSAGE,
    self_broadcast({ message }, interpreter_id, entity_id, { runtime_manager }) {
      runtime_manager.broadcaster_sending_message(interpreter_id, in_scene(message, entity_id), false);
    },
    self_broadcast_and_wait({ message }, interpreter_id, entity_id, { runtime_manager }) {
      runtime_manager.broadcaster_sending_message(interpreter_id, in_scene(message, entity_id), true);
    },
    /** Whether the script that begins with it starts now. */
    self_listen({ message }, interpreter_id, entity_id, { runtime_manager }) {
      const sub_type = in_scene(message, entity_id);
      const query = { action_id: 'broadcast', action_namespace: '', sub_type };
      if (!vorn.get_runtime_data().get_action_state_value(query)) return false;
      runtime_manager.broadcast_responder_bind_broadcaster(interpreter_id, sub_type);
      return true;
    },
  };
}
