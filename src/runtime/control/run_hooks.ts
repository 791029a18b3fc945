import { create_registry } from '#app/registry.ts';
import type { CompiledEntity } from '#vorn';

type RunHooks = {
  /** The program is loaded and about to take its first step. `is_debug`: only one stack runs. */
  start?(run: { is_debug: boolean; compiled: CompiledEntity[] }): void;
  /** The editor comes to rest, before the stage is rebuilt. Also before every start, and maybe twice in a row. */
  stop?(): void;
};

/** By feature, run in the order of installation. */
export const run_hooks = create_registry<RunHooks>('run hook');
