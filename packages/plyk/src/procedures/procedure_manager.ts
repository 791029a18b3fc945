/** Knows the procedures of the whole project, whichever entity is shown, and keeps the calls that are shown true to them. */

import { between_edits, replace_entries } from '../change/change.ts';
import { events } from '../change/event_service.ts';
import type { Workspace } from '../model/workspace.ts';
import type { BlockDataJson } from '../stored/block_data.ts';
import type { BlockEntries } from '../stored/build.ts';
import { is_deep_equal, with_entries } from '../stored/record.ts';
import { text_to_dom } from '../stored/xml_text.ts';
import { write_call } from './function_notes.ts';
import { PROCEDURE_BLOCK_TYPES, RETURN_TYPE } from './procedure_names.ts';
import { describe_definition, find_procedures, is_call, is_definition, type Procedure } from './procedure_records.ts';
import {
  type Caller,
  describe_call,
  type Functions,
  follow_functions,
  index_functions,
  settle_functions,
  with_calls_left,
} from './true_calls.ts';

const { DEF, CALL_NORETURN, CALL_RETURN } = PROCEDURE_BLOCK_TYPES;

/** Has the stored scripts of all entities follow the functions, and gives the blocks that have changed. */
export type OnFunctions = (functions: Functions, earlier: Functions) => BlockEntries[];

/** Functions and parameters. Nobody writes so many, but a file may be made to hold up whoever opens the toolbox. */
const MOST_OFFERED = 3000;

export class ProcedureManager {
  private readonly on_functions: OnFunctions;
  private readonly callers = new Map<string, Caller>();
  private functions = index_functions([]);
  /** Those that the stored scripts follow by now. */
  private followed = this.functions;

  constructor(on_functions: OnFunctions) {
    this.on_functions = on_functions;
  }

  /** By id of the definition block. */
  get_procedures(): ReadonlyMap<string, Procedure> {
    return this.functions.defined;
  }

  /** By id of the call block. */
  get_callers(): ReadonlyMap<string, Caller> {
    return this.callers;
  }

  get_procedure_by_def(def_id: string): Procedure | undefined {
    return this.functions.defined.get(def_id);
  }

  get_procedure_by_name(name: string): Procedure | undefined {
    return this.functions.by_name.get(name);
  }

  get_procedure_by_caller_id(call_id: string): Procedure | undefined {
    const { function_id = '', proc_name = '' } = this.callers.get(call_id) ?? {};
    return function_id ? this.functions.by_id.get(function_id) : this.functions.by_name.get(proc_name);
  }

  get_procedure_param_names(name: string): string[] {
    return this.get_procedure_by_name(name)?.param_names ?? [];
  }

  get_occupied_procedure_names(): string[] {
    return [...this.functions.by_name.keys()];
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
    return [...this.functions.defined.values()].reverse().filter(has_room).reverse();
  }

  /** What the toolbox offers: a definition, a way to give a result back, then both calls of each procedure. */
  get_all_procedures_xml(): Element[] {
    const calls = this.get_offered().flatMap(({ name, param_names }) =>
      [CALL_NORETURN, CALL_RETURN].map((type) => {
        const parameters = param_names.map((param) => ({ name: param, value: '0' }));
        return `<block type='${type}'>${write_call({ name, function_id: '', parameters, spare: new Map() })}</block>`;
      }),
    );
    return [
      ...text_to_dom(`<xml><block type='${DEF}'/><block type='${RETURN_TYPE}'/>${calls.join('')}</xml>`).children,
    ];
  }

  clear() {
    this.functions = index_functions([]);
    this.followed = this.functions;
    this.callers.clear();
  }

  // Stored scripts

  /**
   * Takes note of an entity's scripts. With `is_new` they come from outside: definitions whose name is taken get
   * another one, with their calls, and all calls follow the functions that are here. Gives the scripts to keep.
   */
  load_from_json(data: BlockDataJson, is_new: boolean): BlockDataJson {
    const ids = Object.keys(data.blocks);
    // They call their own functions first.
    if (is_new) return with_entries(data, this.settle(ids, data, index_functions(find_procedures(data).procedures)));
    this.note_stored(ids, data);
    return data;
  }

  /** Takes note of blocks in an entity's stored scripts, whose calls follow their functions already. */
  note_stored(ids: Iterable<string>, data: BlockDataJson) {
    this.note(ids, data);
    this.followed = this.functions;
  }

  /** Forgets an entity's scripts and gives the definitions that go with them. */
  delete_from_json(data: BlockDataJson): Procedure[] {
    const ids = Object.keys(data.blocks);
    const gone = ids.flatMap((id) => this.functions.defined.get(id) ?? []);
    this.note(ids, { blocks: {}, connections: {}, comments: {} });
    return gone;
  }

  private note(ids: Iterable<string>, data: BlockDataJson) {
    const { defined } = this.functions;
    const definitions = new Set(defined.keys());
    for (const id of ids) {
      const record = data.blocks[id];
      if (record && is_call(record)) this.callers.set(id, describe_call(record));
      else this.callers.delete(id);
      if (record && is_definition(record)) definitions.add(id);
      else definitions.delete(id);
    }
    // What is inside a definition counts, too.
    const describe = (id: string) =>
      data.blocks[id] ? describe_definition(data.blocks[id], data) : (defined.get(id) as Procedure);
    this.set_procedures([...definitions].map(describe));
  }

  private set_procedures(procedures: Procedure[]) {
    if (!is_deep_equal(procedures, [...this.functions.defined.values()])) this.functions = index_functions(procedures);
  }

  // The workspace that is shown

  /** Follows what is edited on a workspace. */
  register_default_procedure_events(workspace: Workspace) {
    workspace.follow = ({ blocks }) => {
      const changed = this.settle([...blocks.keys()], workspace.data);
      // Once the edit itself is stored.
      if (this.followed !== this.functions) between_edits(() => this.tell());
      return changed;
    };
  }

  /** Takes note of blocks that the user has changed, and gives those that have to change with them. */
  private settle(ids: string[], data: BlockDataJson, known = this.functions): BlockEntries {
    const earlier = this.functions;
    this.note(ids, data);
    const procedures = settle_functions(this.functions, earlier);
    this.set_procedures(events.undoing ? procedures : procedures.map((one) => this.name_procedure(one, earlier)));
    const may_change = this.functions === earlier ? ids : [...ids, ...this.callers.keys()];
    const changed = follow_functions(data, this.functions, known, may_change);
    this.note_calls(changed);
    return changed;
  }

  private note_calls(entries: BlockEntries) {
    for (const [id, entry] of entries)
      if (entry && is_call(entry.record)) this.callers.set(id, describe_call(entry.record));
  }

  private name_procedure(procedure: Procedure, { defined }: Functions): Procedure {
    const before = defined.get(procedure.def_id);
    if (before?.name === procedure.name) return procedure;
    // A copy of a definition has none of its calls.
    const named = before ? procedure : { ...procedure, stands_for: [] };
    return with_calls_left(named, this.callers.values(), this.functions);
  }

  /** Has the other scripts follow. */
  private tell() {
    const { followed, functions } = this;
    if (followed === functions) return;
    this.followed = functions;
    for (const entries of this.on_functions(functions, followed)) this.note_calls(entries);
  }

  /** Functions have come or gone with all their scripts: no step of its own for undo. */
  update_callers_disabled(workspace: Workspace, _procedure?: Pick<Procedure, 'name'>) {
    // Only within an edit is the data surely that of the scripts shown.
    const blocks = workspace.change(() =>
      follow_functions(workspace.data, this.functions, this.followed, this.callers.keys()),
    );
    if (blocks.size > 0) events.without(() => replace_entries(workspace, { blocks, comments: new Map() }));
    this.tell();
  }
}
