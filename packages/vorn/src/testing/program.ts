import { vi } from 'vitest';
import type { XmlParser } from '../compile/shadow_xml.ts';
import type { CompileInput } from '../compile/source_blocks.ts';
import type { PartialConfiguration } from '../config.ts';
import type { VornErrorReport } from '../errors.ts';
import type { DomainFunction } from '../registration.ts';
import type { VariableSpec } from '../run/runtime_records.ts';
import { new_vorn, type Vorn } from '../vorn.ts';

/** Scripts of `blocks.ts` hold no XML. */
const dom_parser = {
  parseFromString(): never {
    throw new Error('These scripts hold no XML.');
  },
};
const silent = () => {};
const logger = { fatal: silent, error: silent, warn: silent, info: silent, debug: silent, trace: silent };

export const FRAME_MS = 16;

/** A runtime with the block `say`, which notes what a program says. */
export function create_runtime(configuration: PartialConfiguration = {}, xml_parser: XmlParser = dom_parser) {
  const vorn = new_vorn({ version: 1, logger, compiler_requirements: { dom_parser: xml_parser }, configuration });
  vorn.basic_blocks().load_linters();
  vorn.basic_blocks().load_domain_functions();
  const said: [frame: number, entity_id: string, value: unknown][] = [];
  const reports: VornErrorReport[] = [];
  const manager = vorn.get_runtime_manager();
  register(vorn, {
    say: ({ value }, _interpreter_id, entity_id) => void said.push([manager.get_elapsed_frames(), entity_id, value]),
  });
  vorn.get_event_bus().error.runtime.immediate.sub((report) => reports.push(report));
  return { vorn, manager, data: vorn.get_runtime_data(), events: vorn.get_event_bus(), said, reports };
}

export function register(vorn: Vorn, functions: Record<string, DomainFunction>) {
  for (const [id, domain_function] of Object.entries(functions)) {
    vorn.get_registry().register({ namespace: '', id, domain_function });
  }
}

export type Runtime = ReturnType<typeof create_runtime>;

export function compile({ vorn }: Runtime, input: CompileInput[], only_block_ids?: Record<string, true>) {
  const compiler = vorn.get_compiler();
  if (!('compile' in compiler)) throw new Error(compiler.message);
  const compiled = compiler.compile(input, only_block_ids, false);
  if (!('result' in compiled)) throw new Error(`${compiled.message}: ${compiled.error.error.description}`);
  return compiled.result;
}

/** Loads the scripts as run control does, up to the start. */
export function load(
  runtime: Runtime,
  input: CompileInput[],
  specs: VariableSpec[] = [],
  only_block_ids?: Record<string, true>,
) {
  const { manager } = runtime;
  manager.clear();
  manager.set_variable_specs(specs);
  const results = [
    ...manager.load(compile(runtime, input, only_block_ids)),
    ...manager.create_singleton_entity_instances(),
  ];
  const failed = results.find((result) => !result.ok);
  if (failed) throw new Error(JSON.stringify(failed));
}

/** Lets that many frames pass, each of them 16 ms long. */
export function pass_frames({ manager }: Runtime, count: number) {
  for (let i = 0; i < count; i++) {
    manager.update();
    vi.advanceTimersByTime(FRAME_MS);
  }
}

/** Everything that a program said within some frames. */
export function run(runtime: Runtime, input: CompileInput[], specs: VariableSpec[] = [], frames = 20) {
  load(runtime, input, specs);
  runtime.manager.run();
  pass_frames(runtime, frames);
  return runtime.said.splice(0);
}
