import type { RunManager } from './run_manager.ts';
import type { ActionStateQuery, RuntimeList } from './runtime_records.ts';

/** What can be read of a running program, and a place for what block functions want to keep during a run. */
export class RuntimeData {
  private readonly manager: RunManager;
  private readonly arbitrary_data: Map<string, unknown>;

  constructor(manager: RunManager) {
    this.manager = manager;
    this.arbitrary_data = manager.arbitrary_data;
  }

  is_running(): boolean {
    return this.manager.is_running;
  }

  get_arbitrary_data(key: string): unknown {
    return this.arbitrary_data.get(key);
  }

  set_arbitrary_data(key: string, value: unknown) {
    this.arbitrary_data.set(key, value);
  }

  get_action_state_value(query: ActionStateQuery): unknown {
    return this.manager.actions.state_value(query);
  }

  /** Nothing for an entity that is not a clone. */
  clone_id_2_original_id(entity_id: string): string | undefined {
    const source_id = this.manager.entities.find(entity_id)?.source_id;
    return source_id === entity_id ? undefined : source_id;
  }

  /** The living clones of an entity, or for a clone those of its source, oldest first. */
  get_sprite_clones(entity_id: string): string[] {
    return [...this.manager.entities.clones_of(entity_id)];
  }

  /** Tells the monitors of a list that was changed in place. */
  report_list_updated(list_id: string, _list: RuntimeList) {
    this.manager.variables.find(list_id)?.cell?.mark_list_changed();
  }

  report_entity_list_updated(list_id: string, _list: RuntimeList, entity_id: string) {
    const slot = this.manager.variables.find(list_id)?.slot;
    if (slot !== undefined) this.manager.entities.find(entity_id)?.cells[slot]?.mark_list_changed();
  }
}
