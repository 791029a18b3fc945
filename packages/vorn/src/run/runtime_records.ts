export const VariableScope = { global: 0, entity: 1 } as const;
export type VariableScope = (typeof VariableScope)[keyof typeof VariableScope];

export type VariableSpec = {
  /** "list", or another text for a plain variable. A plain variable may hold an array too. */
  type: string;
  id: string;
  value: unknown;
  scope: VariableScope;
  /** The owner of a variable with entity scope. */
  entity_id?: string;
};

/** A list of a running program. It is changed in place, by whoever then reports the change. */
export type RuntimeList = unknown[] & { readonly list_id?: string };

/** Something that happened; scripts see it in the next frame. */
export type RuntimeAction = {
  id: string;
  namespace: string;
  value?: unknown;
  sub_type?: string;
  entity_id?: string;
  parameters?: Record<string, unknown>;
};

export type ActionStateQuery = {
  action_id: string;
  action_namespace: string;
  sub_type?: string;
  entity_id?: string;
};

/** Work that lasts: it is told of every frame until its lifetime is over or its handle stops it. */
export type RuntimeTask = {
  entity_id: string;
  /** The script that started it. */
  interpreter_id: string;
  /** In milliseconds; without one the task lasts until it is stopped. */
  lifetime?: number;
  /** The script waits until the task has ended. */
  blocking: boolean;
  on_start?(): void;
  /** Gets the milliseconds since the last tick, and how much of the lifetime has passed, from 0 to 1. */
  on_tick?(elapsed_ms: number, progress: number): void;
  on_end?(): void;
};

export type TaskHandle = { stop(): void };

/** Holds a script until `stop` is called. */
export type ThreadLock = {
  stop(): void;
  /**
   * The listener runs if the script is stopped while it is held and the program goes on without it. It is told whether
   * that is because the script's scene has been left.
   */
  on_abandoned(listener: (is_scene_left: boolean) => void): void;
};
