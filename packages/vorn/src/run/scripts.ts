import type { CompiledBlock, CompiledEntity, CompiledProcedure } from '../compile/compiled_entity.ts';
import type { ScriptFunctions } from '../compile/script_functions.ts';
import {
  is_reporter,
  type ScriptText,
  ScriptWriter,
  type Surroundings,
  write_procedure,
  write_script,
} from '../compile/script_writer.ts';
import { RunMemory } from './run_memory.ts';
import type { Procedure, RunnableScript, ScriptBody, Thread } from './thread.ts';

/** The scripts of one entity, which its clones share. */
type LoadedEntity = { id: string; scripts: readonly LoadedScript[] };

export type LoadedScript = {
  entity_id: string;
  top: CompiledBlock;
  /** Whether running the script gives a value to show. */
  is_reporter: boolean;
  script: RunnableScript;
  /** The scene in which the script runs; none for a script that runs in all. */
  group: string | undefined;
  /** Position among the entity's scripts. */
  index: number;
};

const NOT_LOADED: Omit<Procedure, 'name'> = { script: undefined, param_names: [], create_body: () => undefined };

type WriteScript = (writer: ScriptWriter) => ScriptText;

/** A script that is translated when it first starts. */
class Script implements RunnableScript {
  readonly entity_id: string;
  blocks: readonly CompiledBlock[];
  private readonly write: WriteScript;
  private readonly scripts: Scripts;

  constructor(entity_id: string, top: CompiledBlock, write: WriteScript, scripts: Scripts) {
    this.entity_id = entity_id;
    // Until it is translated a failure names the top block.
    this.blocks = [top];
    this.write = write;
    this.scripts = scripts;
  }

  create_body(thread: Thread, ...args: unknown[]): ScriptBody {
    Object.assign(this, this.scripts.translate(this.entity_id, this.write));
    return this.create_body(thread, ...args);
  }
}

/** Everything that was loaded for a run. */
export class Scripts {
  private readonly surroundings: Surroundings;
  private readonly is_hat: (type: string) => boolean;
  private readonly functions: ScriptFunctions;
  private readonly entities = new Map<string, LoadedEntity>();
  private readonly procedures = new RunMemory<Procedure>();

  constructor(
    surroundings: Omit<Surroundings, 'find_procedure'>,
    is_hat: (type: string) => boolean,
    functions: ScriptFunctions,
  ) {
    this.surroundings = { ...surroundings, find_procedure: (name) => this.find_procedure(name) };
    this.is_hat = is_hat;
    this.functions = functions;
  }

  clear() {
    this.entities.clear();
    for (const procedure of this.procedures.values()) Object.assign(procedure, NOT_LOADED);
    this.procedures.begin_run();
    this.functions.begin_run();
  }

  all(): Iterable<LoadedEntity> {
    return this.entities.values();
  }

  find(entity_id: string): LoadedEntity | undefined {
    return this.entities.get(entity_id);
  }

  load({ id, compiled_block_map, procedures, running_group_id }: CompiledEntity) {
    for (const procedure of Object.values(procedures)) this.load_procedure(id, procedure);
    const scripts = Object.entries(compiled_block_map).map(([top_id, top], index): LoadedScript => {
      const script = this.create(id, top, (writer) => write_script(writer, top, this.is_hat(top.type)));
      return { entity_id: id, top, script, is_reporter: is_reporter(top), group: running_group_id[top_id], index };
    });
    this.entities.set(id, { id, scripts });
  }

  load_procedure(entity_id: string, definition: CompiledProcedure) {
    const procedure = this.find_procedure(String(definition.params.NAME));
    const script = this.create(entity_id, definition, (writer) => write_procedure(writer, definition));
    procedure.script = script;
    procedure.param_names = definition.param_names;
    procedure.create_body = (thread, ...args) => {
      const body = script.create_body(thread, ...args);
      // The first call has translated the script; from now on calls go straight to it.
      procedure.create_body = script.create_body;
      return body;
    };
  }

  /** The procedure of that name, which may be loaded later, or never. */
  find_procedure(name: string): Procedure {
    const known = this.procedures.get(name);
    if (known) return known;
    const procedure: Procedure = { name, ...NOT_LOADED };
    this.procedures.set(name, procedure);
    return procedure;
  }

  create(entity_id: string, top: CompiledBlock, write: WriteScript): RunnableScript {
    return new Script(entity_id, top, write, this);
  }

  translate(entity_id: string, write: WriteScript) {
    const text = write(new ScriptWriter(this.surroundings, entity_id));
    return { create_body: this.functions.create(text), blocks: text.blocks };
  }
}
