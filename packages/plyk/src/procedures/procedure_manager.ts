/** Knows the procedures of the whole project, whichever entity is shown, and keeps their calls true to them. */

import type { Patch } from '../change/change.ts';
import { events } from '../change/event_service.ts';
import type { UndoStep, Workspace } from '../model/workspace.ts';
import type { BlockDataJson, BlockRecord } from '../stored/block_data.ts';
import { escape_text, text_to_dom } from '../stored/xml_text.ts';
import { give_argument, replace_arguments } from './procedure_calls.ts';
import { PARAMETER_TAG, PROCEDURE_BLOCK_FIELD_NAMES, PROCEDURE_BLOCK_TYPES, RETURN_TYPE } from './procedure_names.ts';
import { get_param_names } from './procedure_parameters.ts';
import {
  describe_definition,
  get_free_name,
  is_call,
  is_call_off,
  is_definition,
  name_of,
  type Procedure,
  with_free_names,
} from './procedure_records.ts';

const { DEF, CALL_NORETURN, CALL_RETURN } = PROCEDURE_BLOCK_TYPES;
const { PROCEDURE_NAME } = PROCEDURE_BLOCK_FIELD_NAMES;

type Caller = { proc_name: string };

/** The name of calls that have to change; the last two say whether calls without and with a result are disabled. */
export type OnDisabled = (name: string, no_return: boolean, with_return: boolean) => void;
export type OnParam = (
  change: 'increase' | 'decrease',
  name: string,
  parameter: { param_name: string; index: number },
) => void;
/** `kept` are calls, by id, that keep the old name. */
export type OnRename = (old_name: string, new_name: string, kept: ReadonlySet<string>, param_names: string[]) => void;

/** Functions and parameters. Nobody writes so many, but a file may be made to hold up whoever opens the toolbox. */
const MOST_OFFERED = 3000;

export class ProcedureManager {
  private readonly on_disabled: OnDisabled;
  private readonly on_param: OnParam;
  private readonly on_rename: OnRename;
  private readonly procedures = new Map<string, Procedure>();
  private readonly callers = new Map<string, Caller>();
  /** Deleted ones, as they were last. */
  private readonly gone = new Map<string, Procedure>();
  /** The calls that a step has found under the name that it left a definition with. A deleted one leaves some, too. */
  private readonly found_callers = new WeakMap<UndoStep, ReadonlySet<string>>();
  /** What the procedure of a call was when the call was as this record says. */
  private readonly called = new WeakMap<BlockRecord, Procedure>();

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

  /** The name for a definition: its own, unless another one has it. */
  get_name_for(def_id: string, wanted: string): string {
    const others = [...this.procedures.values()].filter((procedure) => procedure.def_id !== def_id);
    return get_free_name(wanted, new Set(others.map(({ name }) => name)));
  }

  /** The latest for which there is room. */
  private get_offered(): Procedure[] {
    let room = MOST_OFFERED;
    const has_room = ({ param_names }: Procedure) => {
      const size = 1 + param_names.length;
      if (size > room) return false;
      room -= size;
      return true;
    };
    return [...this.procedures.values()].reverse().filter(has_room).reverse();
  }

  /** What the toolbox offers: a definition, a way to give a result back, then both calls of each procedure. */
  get_all_procedures_xml(): Element[] {
    const calls = this.get_offered().flatMap(({ name, param_names }) =>
      [CALL_NORETURN, CALL_RETURN].map((type) => {
        const parameters = param_names.map((param) => `<${PARAMETER_TAG} name='${escape_text(param)}' value='0'/>`);
        return `<block type='${type}'><mutation name='${escape_text(name)}'>${parameters.join('')}</mutation></block>`;
      }),
    );
    return [
      ...text_to_dom(`<xml><block type='${DEF}'/><block type='${RETURN_TYPE}'/>${calls.join('')}</xml>`).children,
    ];
  }

  clear() {
    this.procedures.clear();
    this.callers.clear();
    this.gone.clear();
  }

  // Stored scripts

  /**
   * Takes note of an entity's scripts. With `is_new` they come from outside: definitions whose name is taken get
   * another one, with their calls, and calls of what is not here are disabled. Gives the scripts to keep.
   */
  load_from_json(data: BlockDataJson, is_new: boolean): BlockDataJson {
    const kept = is_new ? with_free_names(data, this.get_occupied_procedure_names()) : data;
    for (const [id, record] of Object.entries(kept.blocks)) {
      if (is_definition(record)) {
        this.procedures.set(id, describe_definition(record, kept));
      } else if (is_call(record)) {
        this.callers.set(id, { proc_name: name_of(record) });
      }
    }
    return is_new ? this.switch_calls(kept) : kept;
  }

  private switch_calls(data: BlockDataJson): BlockDataJson {
    const calls = Object.values(data.blocks).filter(is_call);
    const switched = calls.map((call) => [
      call.id,
      { ...call, disabled: this.is_off(call.type, name_of(call)) || null },
    ]);
    return { ...data, blocks: { ...data.blocks, ...Object.fromEntries(switched) } };
  }

  /** Forgets an entity's scripts and gives the definitions that go with them. */
  delete_from_json(data: BlockDataJson): Procedure[] {
    const gone = Object.keys(data.blocks).flatMap((id) => this.procedures.get(id) ?? []);
    for (const id of Object.keys(data.blocks)) this.forget(id);
    return gone;
  }

  /** A definition or a call that is no more. */
  forget(block_id: string) {
    const procedure = this.procedures.get(block_id);
    if (procedure) this.gone.set(block_id, procedure);
    this.procedures.delete(block_id);
    this.callers.delete(block_id);
  }

  // The workspace that is shown

  /** Follows what is edited on a workspace. */
  register_default_procedure_events(workspace: Workspace) {
    workspace.update_returned = (step) => this.update_returned(workspace, step);
    workspace.add_patch_listener((patch) => this.follow(workspace, patch));
  }

  /**
   * Definitions and calls come back as they were. Meanwhile another procedure may have taken the name of a definition,
   * and those of the calls may have got other names and parameters.
   */
  private update_returned(workspace: Workspace, step: UndoStep) {
    const { blocks } = step.patch;
    const returned = [...blocks.values()].flatMap(({ before }) => before?.record ?? []);
    const rename = (id: string, name: string) => workspace.get_block_by_id(id)?.set_field_value(PROCEDURE_NAME, name);
    for (const record of returned.filter(is_definition)) {
      const name = name_of(record);
      if (this.procedures.get(record.id)?.name !== name) rename(record.id, this.get_name_for(record.id, name));
      this.update_later_calls(workspace, step, record.id);
    }
    for (const record of returned.filter(is_call)) {
      const was = this.called.get(record);
      const now = was && this.find_present(workspace, was.def_id);
      const call = workspace.get_block_by_id(record.id);
      if (!call) continue;
      if (now) {
        rename(record.id, now.name);
        replace_arguments(call, was.param_names, now.param_names);
      }
      // One of other scripts may have taken over the calls of a deleted one, and have another name since.
      const undone = blocks.get(record.id)?.after?.record;
      const shown = workspace.data.blocks[record.id];
      const keeps_name = undone && shown && name_of(undone) === name_of(record);
      const heir = this.get_procedure_by_name(
        keeps_name ? name_of(shown) : (call.get_field_value(PROCEDURE_NAME) ?? ''),
      );
      if (!heir || workspace.data.blocks[heir.def_id]) continue;
      rename(record.id, heir.name);
      for (const [index, name] of heir.param_names.entries()) give_argument(call, name, index);
    }
  }

  /** Calls that have come from elsewhere since a step, as a co-editor's do, follow what is taken back of their definition. */
  private update_later_calls(workspace: Workspace, step: UndoStep, def_id: string) {
    const found = this.found_callers.get(step);
    const was = this.procedures.get(def_id);
    const now = this.find_present(workspace, def_id);
    if (!found || !was || !now) return;
    for (const [id, { proc_name }] of this.callers) {
      const call = workspace.get_block_by_id(id);
      if (!call || proc_name !== was.name || found.has(id)) continue;
      call.set_field_value(PROCEDURE_NAME, now.name);
      replace_arguments(call, was.param_names, now.param_names);
    }
  }

  /** The procedure as the undo or redo under way leaves it. */
  private find_present(workspace: Workspace, def_id: string): Pick<Procedure, 'name' | 'param_names'> | undefined {
    const definition = workspace.get_block_by_id(def_id);
    if (!definition)
      return workspace.data.blocks[def_id] ? undefined : (this.procedures.get(def_id) ?? this.gone.get(def_id));
    return { name: definition.get_field_value(PROCEDURE_NAME) ?? '', param_names: get_param_names(definition) };
  }

  private follow(workspace: Workspace, { blocks }: Patch) {
    const { data } = workspace;
    /** Names whose calls may have to be switched on or off. */
    const changed = new Set<string>();
    for (const { before } of blocks.values()) if (before) this.note_called(before.record);
    for (const [id, { before }] of blocks) {
      const was = before?.record;
      const now = data.blocks[id];
      if (!now) {
        this.forget(id);
        if (was && is_definition(was)) changed.add(name_of(was));
      } else if (is_call(now)) {
        this.callers.set(id, { proc_name: name_of(now) });
        if (!was || name_of(was) !== name_of(now) || was.disabled !== now.disabled) changed.add(name_of(now));
      }
    }
    for (const record of Object.values(data.blocks).filter(is_definition)) {
      const known = this.procedures.get(record.id);
      const procedure = describe_definition(record, data);
      if (JSON.stringify(known) !== JSON.stringify(procedure)) {
        this.procedures.set(record.id, procedure);
        changed.add(procedure.name);
        if (known) {
          this.report_change(workspace, known, procedure);
          changed.add(known.name);
        }
      }
    }
    for (const name of changed) this.update_callers_disabled(workspace, { name });
  }

  private note_called(record: BlockRecord) {
    if (!is_call(record)) return;
    const name = name_of(record);
    const called =
      this.get_procedure_by_name(name) ??
      [...this.gone.values()].findLast((one) => one.name === name && !this.procedures.has(one.def_id));
    if (called) this.called.set(record, called);
  }

  /** Undo and redo leave the calls that the definition had found when their step was last taken. */
  private report_change(workspace: Workspace, before: Procedure, after: Procedure) {
    const step = events.undoing ?? workspace.get_undo_stack().at(-1);
    const kept = (events.undoing && this.found_callers.get(events.undoing)) ?? new Set();
    const with_name = (name: string) => [...this.callers].filter(([, { proc_name }]) => proc_name === name);
    if (step) this.found_callers.set(step, new Set(with_name(after.name).map(([id]) => id)));
    if (before.name !== after.name) {
      for (const [id, caller] of with_name(before.name)) if (!kept.has(id)) caller.proc_name = after.name;
      this.on_rename(before.name, after.name, kept, after.param_names);
    }
    for (const [index, param_name] of [...before.param_names.entries()].slice(after.param_names.length).reverse()) {
      this.on_param('decrease', after.name, { param_name, index });
    }
    for (const [index, param_name] of [...after.param_names.entries()].slice(before.param_names.length)) {
      this.on_param('increase', after.name, { param_name, index });
    }
  }

  private is_off(type: string, name: string): boolean {
    return is_call_off({ type }, this.get_procedure_by_name(name));
  }

  /** Switches the calls of a procedure on or off, in all scripts. */
  update_callers_disabled(workspace: Workspace, { name }: Pick<Procedure, 'name'>) {
    if (![...this.callers.values()].some(({ proc_name }) => proc_name === name)) return;
    const no_return = this.is_off(CALL_NORETURN, name);
    const with_return = this.is_off(CALL_RETURN, name);
    // Follows from the definition: no step of its own for undo.
    events.without(() => {
      for (const [id, { proc_name }] of this.callers) {
        const call = proc_name === name && workspace.get_block_by_id(id);
        if (call) call.set_disabled(call.type === CALL_RETURN ? with_return : no_return);
      }
    });
    this.on_disabled(name, no_return, with_return);
  }
}
