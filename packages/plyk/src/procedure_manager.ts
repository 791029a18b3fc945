/** Knows the procedures of the whole project, whichever entity is shown, and keeps their calls true to them. */

import type { BlockDataJson, BlockRecord } from './block_data.ts';
import type { BlockOp } from './block_ops.ts';
import type { Patch } from './change.ts';
import { events } from './event_service.ts';
import {
  CALL_TYPES,
  PARAMETER_INPUT,
  PARAMETER_TAG,
  PROCEDURE_BLOCK_FIELD_NAMES,
  PROCEDURE_BLOCK_TYPES,
  RETURN_TYPE,
} from './procedure_names.ts';
import type { Workspace } from './workspace.ts';
import { escape_text, text_to_dom } from './xml_text.ts';

const { PROCEDURE_NAME } = PROCEDURE_BLOCK_FIELD_NAMES;
const { DEF, CALL_NORETURN, CALL_RETURN } = PROCEDURE_BLOCK_TYPES;

export type Procedure = {
  name: string;
  /** Id of the definition block. */
  def_id: string;
  disabled: boolean;
  /** How many blocks inside give a result back. */
  return_count: number;
  param_names: string[];
};

export type Caller = { proc_name: string };

/** The names of calls that have to change; the last two say whether calls without and with a result are disabled. */
export type OnDisabled = (name: string, no_return: boolean, with_return: boolean) => void;
export type OnParam = (change: 'increase' | 'decrease', name: string, parameter: { param_name: string }) => void;
export type OnRename = (old_name: string, new_name: string) => void;

export class ProcedureManager {
  private readonly on_disabled: OnDisabled;
  private readonly on_param: OnParam;
  private readonly on_rename: OnRename;
  private readonly procedures = new Map<string, Procedure>();
  private readonly callers = new Map<string, Caller>();

  /** The callbacks carry a change to the calls in the stored scripts of every entity. */
  constructor(on_disabled: OnDisabled, on_param: OnParam, on_rename: OnRename) {
    this.on_disabled = on_disabled;
    this.on_param = on_param;
    this.on_rename = on_rename;
  }

  /** By id of the definition block. */
  get_procedures(): ReadonlyMap<string, Procedure> {
    return this.procedures;
  }

  /** By id of the call block. */
  get_callers(): ReadonlyMap<string, Caller> {
    return this.callers;
  }

  get_procedure_by_def(def_id: string): Procedure | undefined {
    return this.procedures.get(def_id);
  }

  get_procedure_by_name(name: string): Procedure | undefined {
    return [...this.procedures.values()].find((procedure) => procedure.name === name);
  }

  get_procedure_by_caller_id(call_id: string): Procedure | undefined {
    const caller = this.callers.get(call_id);
    return caller && this.get_procedure_by_name(caller.proc_name);
  }

  get_procedure_param_names(name: string): string[] {
    return this.get_procedure_by_name(name)?.param_names ?? [];
  }

  get_occupied_procedure_names(): string[] {
    return [...this.procedures.values()].map(({ name }) => name);
  }

  /** The name, or the name with the first number that makes it new. */
  get_free_name(name: string, also_taken: string[] = []): string {
    const taken = new Set([...this.get_occupied_procedure_names(), ...also_taken]);
    let free = name;
    for (let number = 2; taken.has(free); number += 1) {
      free = `${name}${number}`;
    }
    return free;
  }

  /** What the toolbox offers: a definition, a way to give a result back, then both calls of each procedure. */
  get_all_procedures_xml(): Element[] {
    const calls = [...this.procedures.values()].flatMap(({ name, param_names }) =>
      [CALL_NORETURN, CALL_RETURN].map((type) => {
        const parameters = param_names.map((param) => `<${PARAMETER_TAG} name='${escape_text(param)}' value='0'/>`);
        return `<block type='${type}'><mutation name='${escape_text(name)}'>${parameters.join('')}</mutation></block>`;
      }),
    );
    return [`<block type='${DEF}'/>`, `<block type='${RETURN_TYPE}'/>`, ...calls].map(text_to_dom);
  }

  clear() {
    this.procedures.clear();
    this.callers.clear();
  }

  // Stored scripts

  /**
   * Takes note of an entity's scripts. With `is_new` they come from outside: definitions whose name is taken get
   * another one, with their calls. Gives the scripts to keep.
   */
  load_from_json(data: BlockDataJson, is_new: boolean): BlockDataJson {
    const kept = is_new ? this.with_free_names(data) : data;
    for (const id of Object.keys(kept.blocks)) {
      this.register(id, kept);
    }
    return kept;
  }

  /** Forgets an entity's scripts and gives the definitions that go with them. */
  delete_from_json(data: BlockDataJson): Procedure[] {
    const gone = Object.keys(data.blocks).flatMap((id) => this.procedures.get(id) ?? []);
    for (const id of Object.keys(data.blocks)) {
      this.forget(id);
    }
    return gone;
  }

  /** Follows a co-editor's operation, whose editor has changed the calls already. `data` is the result. */
  follow_op(op: BlockOp, data: BlockDataJson) {
    for (const part of op) {
      if (Array.isArray(part)) {
        this.follow_op(part, data);
      } else if (typeof part === 'string' && !data.blocks[part]) {
        this.forget(part);
      }
    }
    this.load_from_json(data, false);
  }

  private register(id: string, data: BlockDataJson) {
    const record = data.blocks[id];
    if (record?.type === DEF) {
      this.procedures.set(id, describe_definition(record, data));
    } else if (record && CALL_TYPES.includes(record.type)) {
      this.callers.set(id, { proc_name: name_of(record) });
    }
  }

  private forget(id: string) {
    this.procedures.delete(id);
    this.callers.delete(id);
  }

  private with_free_names(data: BlockDataJson): BlockDataJson {
    const names = new Map<string, string>();
    for (const record of Object.values(data.blocks)) {
      if (record.type === DEF) {
        names.set(name_of(record), this.get_free_name(name_of(record), [...names.values()]));
      }
    }
    const blocks = Object.entries(data.blocks).map(([id, record]) => {
      const name = names.get(name_of(record));
      const is_renamed = name !== undefined && (record.type === DEF || CALL_TYPES.includes(record.type));
      return [id, is_renamed ? with_name(record, name) : record];
    });
    return { ...data, blocks: Object.fromEntries(blocks) };
  }

  // The workspace that is shown

  /** Follows what is edited on a workspace. */
  register_default_procedure_events(workspace: Workspace) {
    workspace.add_patch_listener((patch) => this.follow(workspace, patch));
  }

  private follow(workspace: Workspace, { blocks }: Patch) {
    const changed = new Set<string>();
    for (const [id, { before, after }] of blocks) {
      const record = after?.record ?? before?.record;
      if (record && CALL_TYPES.includes(record.type)) {
        this.callers.delete(id);
        if (after) {
          this.callers.set(id, { proc_name: name_of(after.record) });
          changed.add(name_of(after.record));
        }
      } else if (record?.type === DEF && !after) {
        this.procedures.delete(id);
        changed.add(name_of(record));
      }
    }
    for (const definition of workspace.get_all_blocks().filter(({ type }) => type === DEF)) {
      const known = this.procedures.get(definition.id);
      const record = workspace.data.blocks[definition.id];
      const procedure = record && describe_definition(record, workspace.data);
      if (procedure && JSON.stringify(known) !== JSON.stringify(procedure)) {
        this.procedures.set(definition.id, procedure);
        changed.add(procedure.name);
        if (known) {
          this.report_change(known, procedure);
        }
      }
    }
    for (const name of changed) {
      this.update_callers_disabled(workspace, { name });
    }
  }

  private report_change(before: Procedure, after: Procedure) {
    if (before.name !== after.name) {
      for (const caller of this.callers.values()) {
        caller.proc_name = caller.proc_name === before.name ? after.name : caller.proc_name;
      }
      this.on_rename(before.name, after.name);
    }
    for (const param_name of before.param_names.slice(after.param_names.length).reverse()) {
      this.on_param('decrease', after.name, { param_name });
    }
    for (const param_name of after.param_names.slice(before.param_names.length)) {
      this.on_param('increase', after.name, { param_name });
    }
  }

  /** Calls run only while their definition exists, and give a result only where it gives one. */
  update_callers_disabled(workspace: Workspace, { name }: Pick<Procedure, 'name'>) {
    if (![...this.callers.values()].some(({ proc_name }) => proc_name === name)) {
      return;
    }
    const procedure = this.get_procedure_by_name(name);
    const no_return = !procedure || procedure.disabled;
    const with_return = no_return || procedure.return_count === 0;
    // Follows from the definition: no step of its own for undo.
    events.without(() => {
      for (const [id, { proc_name }] of this.callers) {
        const call = proc_name === name && workspace.get_block_by_id(id);
        if (call) {
          call.set_disabled(call.type === CALL_RETURN ? with_return : no_return);
        }
      }
    });
    this.on_disabled(name, no_return, with_return);
  }
}

const name_of = (record: BlockRecord) => record.fields[PROCEDURE_NAME] ?? '';

const with_name = (record: BlockRecord, name: string): BlockRecord => ({
  ...record,
  fields: { ...record.fields, [PROCEDURE_NAME]: name },
  // A call repeats the name in its mutation, a definition lists its parameters there.
  mutation:
    record.type === DEF
      ? record.mutation
      : record.mutation.replace(
          /(<mutation[^>]*?\sname=)("[^"]*"|'[^']*')/,
          (_all, start: string) => `${start}"${escape_text(name)}"`,
        ),
});

function describe_definition(record: BlockRecord, data: BlockDataJson): Procedure {
  const children = Object.entries(data.connections[record.id] ?? {});
  const param_names = children
    .flatMap(([id, connection]) =>
      connection.type === 'input' && connection.input_name.startsWith(PARAMETER_INPUT)
        ? [{ index: Number(connection.input_name.slice(PARAMETER_INPUT.length)), id }]
        : [],
    )
    .sort((a, b) => a.index - b.index)
    .map(({ id }) => data.blocks[id]?.fields.param_name ?? '');
  return {
    name: name_of(record),
    def_id: record.id,
    disabled: record.disabled === true,
    return_count: count_returns(record.id, data),
    param_names,
  };
}

function count_returns(definition: string, data: BlockDataJson) {
  const inside = new Set([definition]);
  for (const id of inside) {
    for (const child of Object.keys(data.connections[id] ?? {})) {
      inside.add(child);
    }
  }
  return [...inside].filter((id) => data.blocks[id]?.type === RETURN_TYPE).length;
}

/** Keeps the procedures right when co-editors change scripts, of any entity. */
export class ProcedurePlugin {
  /** `data` are the entity's scripts with the operation applied. */
  analyze_op_and_update(op: BlockOp, data: BlockDataJson, manager: ProcedureManager) {
    manager.follow_op(op, data);
  }
}
