import { create_registry } from '#app/registry.ts';
import type { CompiledEntity, VariableSpec } from '#vorn';

type RunHooks = {
  /** Variables of the feature's own, with the values that the run starts with. */
  variables?(): VariableSpec[];
  /** The program is loaded and about to take its first step. `is_debug`: only one stack runs. */
  start?(run: { is_debug: boolean; compiled: CompiledEntity[] }): void;
  /** The editor comes to rest, before the stage is rebuilt. Also before every start. */
  stop?(): void;
  /** The run is over, or a start is given up: not at a restart, nor before a start. */
  end?(): void;
};

/** By feature, run in the order of installation. */
export const run_hooks = create_registry<RunHooks>('run hook');
