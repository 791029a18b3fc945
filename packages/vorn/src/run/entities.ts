import type { Hat } from './hats.ts';
import type { Cell, Variables } from './variables.ts';

/** An actor, a scene or a clone, as a running program knows it. */
export type Entity = {
  readonly id: string;
  /** Its own id, or for a clone the id of the entity it was made from. */
  readonly source_id: string;
  /** Scripts of entities run in this order. */
  order: number;
  readonly cells: readonly Cell[];
  readonly hats: Hat[];
};

const NO_CLONES: ReadonlySet<string> = new Set();

export class Entities {
  private readonly variables: Variables;
  private readonly entities = new Map<string, Entity>();
  /** Source id -> its living clones, oldest first. */
  private readonly clones = new Map<string, Set<string>>();
  private made = 0;

  constructor(variables: Variables) {
    this.variables = variables;
  }

  clear() {
    this.entities.clear();
    this.clones.clear();
  }

  find(id: string): Entity | undefined {
    return this.entities.get(id);
  }

  all(): Iterable<Entity> {
    return this.entities.values();
  }

  /** From now on its scripts run after those of all others. */
  place_last(entity: Entity) {
    entity.order = this.made++;
  }

  /** The entity of that id, which from now on exists. */
  know(id: string): Entity {
    const known = this.entities.get(id);
    return known ?? this.add({ id, source_id: id, cells: this.variables.create_cells(id) });
  }

  add_clone(source: Entity, id = `_clone_${source.source_id}_random_${this.made}`): Entity {
    const clones = this.clones.get(source.source_id) ?? new Set();
    this.clones.set(source.source_id, clones.add(id));
    return this.add({ id, source_id: source.source_id, cells: this.variables.copy_cells(source.cells, id) });
  }

  remove_clone({ id, source_id }: Entity) {
    this.entities.delete(id);
    this.clones.get(source_id)?.delete(id);
  }

  clones_of(id: string): ReadonlySet<string> {
    return this.clones.get(this.entities.get(id)?.source_id ?? id) ?? NO_CLONES;
  }

  private add(entity: Pick<Entity, 'id' | 'source_id' | 'cells'>): Entity {
    const added: Entity = { ...entity, order: this.made++, hats: [] };
    this.entities.set(entity.id, added);
    return added;
  }
}
