import type { StageActor } from '#stage/actors/stage_actor.ts';
import type { StageDataCache } from '#stage/textures/stage_data_cache.ts';

/** The clones of one actor. */
type CloneRecord = {
  /** Numbers are never used again within a run. */
  latest_order: number;
  id_by_order: Map<number, string>;
  order_by_id: Map<string, number>;
  /** Clones that lie one above the other, the uppermost last; one that a program moves to another layer leaves it. */
  chain: string[];
};

/** Numbers the clones of each actor, and lays new ones above those before them. */
export class CloneOrderManager {
  private readonly data: StageDataCache;
  private readonly records = new Map<string, CloneRecord>();

  constructor({ data }: { data: StageDataCache }) {
    this.data = data;
  }

  /** Makes the clone on the stage; nothing for an actor that is a clone itself. */
  clone_actor(source: StageActor, clone_id: string): StageActor | undefined {
    if (source.get_is_clone()) return undefined;
    const clone = source.clone(clone_id);
    const record: CloneRecord = this.records.get(source.id) ?? {
      latest_order: 0,
      id_by_order: new Map(),
      order_by_id: new Map(),
      chain: [],
    };
    this.records.set(source.id, record);
    const order = ++record.latest_order;
    record.id_by_order.set(order, clone_id);
    record.order_by_id.set(clone_id, order);
    const uppermost = this.data.get_internal_actor(record.chain.at(-1) ?? '');
    if (!uppermost) record.chain.pop();
    clone.set_z_index((uppermost ?? source).get_z_index() + 1);
    record.chain.push(clone_id);
    return clone;
  }

  /** Its number, as long as the clone exists. */
  get_cloned_actor_order(clone_id: string): number | undefined {
    return this.record_of(clone_id)?.order_by_id.get(clone_id);
  }

  get_cloned_actor_by_order(source_id: string, order: number): StageActor | undefined {
    return this.data.get_internal_actor(this.records.get(source_id)?.id_by_order.get(order) ?? '');
  }

  /** Oldest first. */
  get_cloned_actor_ids(source_id: string): string[] {
    return [...(this.records.get(source_id)?.order_by_id.keys() ?? [])];
  }

  is_cloned_actor_in_linked_list(clone_id: string, source_id: string): boolean {
    return this.records.get(source_id)?.chain.includes(clone_id) ?? false;
  }

  /** Moves an actor to a layer; a clone no longer lies with the others then, and new clones begin above their actor. */
  set_actor_z_index(actor: StageActor, z_index: number) {
    const own_record = this.record_of(actor.id);
    if (own_record?.order_by_id.has(actor.id)) leave_chain(own_record, actor.id);
    else {
      const record = this.records.get(actor.id);
      if (record) record.chain = [];
    }
    actor.set_z_index(z_index);
  }

  /** The clone is gone; its number stays taken. */
  clear_cloned_actors_cache(source_id: string, clone_id: string) {
    const record = this.records.get(source_id);
    const order = record?.order_by_id.get(clone_id);
    if (!record || order === undefined) return;
    record.order_by_id.delete(clone_id);
    record.id_by_order.delete(order);
    leave_chain(record, clone_id);
  }

  clear() {
    this.records.clear();
  }

  private record_of(clone_id: string) {
    return this.records.get(this.data.get_internal_actor(clone_id)?.get_prototype_actor_id() ?? '');
  }
}

function leave_chain(record: CloneRecord, clone_id: string) {
  record.chain = record.chain.filter((id) => id !== clone_id);
}
