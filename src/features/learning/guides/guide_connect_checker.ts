import { type BaseEvent, I, MoveEvent, type Workspace } from '#plyk';
import type { GuideConnection } from './guide_projects.ts';

function holds(workspace: Workspace, expected: GuideConnection) {
  const { parent_id, child_id, is_parent_c_block, connection_type = I.CONNECTION_TYPE.NEXT_STATEMENT } = expected;
  const parent = workspace.get_block_by_id(parent_id);
  if (!parent) return false;
  // From top to bottom: the body of a C block comes before its underside.
  const sockets = [...parent.inputList.map(({ connection }) => connection), parent.next_connection];
  const socket = sockets.filter((one) => one?.type === connection_type)[is_parent_c_block ? 1 : 0];
  return socket?.targetBlock()?.id === child_id;
}

/** Calls back when a block is snapped in and all the connections hold. Returns what ends the watch. */
export function watch_guide_connections(workspace: Workspace, expected: GuideConnection[], on_connected: () => void) {
  function check_guide_connections(event: BaseEvent) {
    const is_snapped = event instanceof MoveEvent && event.get_new_loc().parent_id;
    if (is_snapped && expected.every((one) => holds(workspace, one))) on_connected();
  }
  workspace.add_event_listener(I.BlockEventType.MOVE, check_guide_connections);
  return () => workspace.remove_event_listener(I.BlockEventType.MOVE, check_guide_connections);
}
