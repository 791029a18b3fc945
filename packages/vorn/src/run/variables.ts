import { VornFault } from '../errors.ts';
import type { EventBus } from '../events.ts';
import { RunMemory } from './run_memory.ts';
import { type RuntimeList, VariableScope, type VariableSpec } from './runtime_records.ts';

export type Variable = {
  id: string;
  type: string;
  /** The owner of a local variable. */
  entity_id: string | undefined;
  /** Position of a local variable among its owner's cells. */
  slot: number;
  initial_value: unknown;
  /** Where a global variable keeps its value. */
  cell: Cell | undefined;
};

const new_variable = (id: string): Variable => ({
  id,
  type: '',
  entity_id: undefined,
  slot: 0,
  initial_value: undefined,
  cell: undefined,
});

/** Holds one value: of a global variable, or of one actor's or clone's own copy of a local one. */
export class Cell {
  value: unknown;
  readonly variable: Variable;
  readonly entity_id: string | undefined;
  /** Whether the list in this cell was changed in place since the last frame's end. */
  is_list_changed = false;
  is_replaced = false;
  private readonly changed_cells: Cell[];

  constructor(value: unknown, variable: Variable, entity_id: string | undefined, changed_cells: Cell[]) {
    this.value = value;
    this.variable = variable;
    this.entity_id = entity_id;
    this.changed_cells = changed_cells;
  }

  /** Begins a new run. */
  renew(value: unknown) {
    this.value = value;
    this.is_list_changed = false;
    this.is_replaced = false;
  }

  set(value: unknown) {
    this.value = value;
    if (!this.is_replaced) {
      this.is_replaced = true;
      this.changed_cells.push(this);
    }
  }

  mark_list_changed() {
    if (!this.is_list_changed) {
      this.is_list_changed = true;
      this.changed_cells.push(this);
    }
  }
}

/** The variables of a run, and which of them changed during a frame. */
export class Variables {
  private readonly variables = new Map<string, Variable>();
  /** A variable stays the same object from run to run, and with it the translated scripts that hold it. */
  private readonly known = new RunMemory<Variable>();
  private last_found: Variable | undefined;
  private readonly local_variables = new Map<string, Variable[]>();
  private readonly changed_cells: Cell[] = [];

  clear() {
    this.variables.clear();
    this.known.begin_run();
    this.local_variables.clear();
    this.last_found = undefined;
    this.changed_cells.length = 0;
  }

  set_specs(specs: readonly VariableSpec[]) {
    for (const { id, type, value, scope, entity_id } of specs) {
      const is_local = scope === VariableScope.entity && entity_id !== undefined;
      const owned = is_local ? (this.local_variables.get(entity_id) ?? []) : [];
      const initial_value = type === 'list' && !Array.isArray(value) ? [] : value;
      if (Array.isArray(initial_value)) name_list(initial_value, id);
      const variable = this.known.get(id) ?? new_variable(id);
      variable.type = type;
      variable.initial_value = initial_value;
      variable.slot = owned.length;
      variable.entity_id = is_local ? entity_id : undefined;
      if (is_local) {
        variable.cell = undefined;
        owned.push(variable);
        this.local_variables.set(entity_id, owned);
      } else {
        variable.cell ??= new Cell(initial_value, variable, undefined, this.changed_cells);
        variable.cell.renew(initial_value);
      }
      this.variables.set(id, variable);
      this.known.set(id, variable);
    }
  }

  /** Blocks of lists ask several times for the same variable, one right after the other. */
  find(id: string): Variable | undefined {
    if (this.last_found?.id !== id) this.last_found = this.variables.get(id);
    return this.last_found;
  }

  /** The cells of an entity that is no clone. */
  create_cells(entity_id: string): Cell[] {
    const variables = this.local_variables.get(entity_id) ?? [];
    return variables.map((variable) => new Cell(variable.initial_value, variable, entity_id, this.changed_cells));
  }

  /** A clone starts with its source's values as they are now, in lists of its own. */
  copy_cells(cells: readonly Cell[], clone_id: string): Cell[] {
    return cells.map(({ value, variable }) => new Cell(copy_value(value), variable, clone_id, this.changed_cells));
  }

  /** Hands out what changed, each value once. A list goes out by reference, never as a copy. */
  report_changes(events: EventBus['runtime_data'], is_reported: (entity_id: string) => boolean) {
    if (this.changed_cells.length === 0) return;
    const values = new Map<string, unknown>();
    const lists = new Map<string, RuntimeList>();
    const entity_values = new Map<string, Map<string, unknown>>();
    const entity_lists = new Map<string, Map<string, RuntimeList>>();
    for (const cell of this.changed_cells.splice(0)) {
      const { value, variable, entity_id } = cell;
      const is_list = Array.isArray(value) && (cell.is_list_changed || variable.type === 'list');
      cell.is_list_changed = false;
      cell.is_replaced = false;
      if (entity_id === undefined) (is_list ? lists : values).set(variable.id, value as RuntimeList);
      else if (is_reported(entity_id)) {
        const of_all = is_list ? entity_lists : entity_values;
        const of_entity = of_all.get(entity_id) ?? new Map();
        of_all.set(entity_id, of_entity.set(variable.id, value));
      }
    }
    if (values.size > 0) events.variable_update.merged.send(values);
    if (lists.size > 0) events.list_update.merged.send(lists);
    if (entity_values.size > 0) events.entity_variable_update.merged.send(entity_values);
    if (entity_lists.size > 0) events.entity_list_update.merged.send(entity_lists);
  }
}

/** Marks a list with the id by which its changes are reported. */
export function name_list(list: unknown[], list_id: string) {
  Object.defineProperty(list, 'list_id', { value: list_id, configurable: true });
}

function copy_value(value: unknown, copies = new Map<unknown, unknown>()): unknown {
  if (!Array.isArray(value)) return value;
  const known = copies.get(value);
  if (known) return known;
  const copy: unknown[] = [];
  copies.set(value, copy);
  const { list_id } = value as RuntimeList;
  if (list_id !== undefined) name_list(copy, list_id);
  for (const item of value) copy.push(copy_value(item, copies));
  return copy;
}

export function out_of_scope(variable: Variable): VornFault {
  return new VornFault(['VORN.USER', 'entity_variable_operation_out_of_scope'], {
    entity_variable_spec: { type: variable.type },
  });
}
