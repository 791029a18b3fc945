import { app_store } from '#app/store/app_store.ts';
import { action_set_project_state } from '../project_state.ts';
import type { EffectTable } from '../store/project_doc_adapter.ts';
import { project_doc_adapter } from '../store/project_doc_store.ts';
import { actor_effects } from './actor_effects.ts';
import { block_op_effect } from './block_op_effect.ts';
import { broadcast_effects } from './broadcast_effects.ts';
import { group_effects } from './group_effects.ts';
import { scene_effects } from './scene_effects.ts';
import { style_effects } from './style_effects.ts';
import { timer_effects } from './timer_effects.ts';
import { variable_effects } from './variable_effects.ts';

const project_name_effects: EffectTable = {
  pick: {},
  drop: {
    // At once: behind other work it would take the place of a name that the author has typed since.
    project_name: ({ op }) => app_store.dispatch(action_set_project_state({ work_name: op.i as string })),
  },
  edit: {},
};

const tables: Record<string, EffectTable> = {
  scene: scene_effects,
  actor: actor_effects,
  style: style_effects,
  group: group_effects,
  variables: variable_effects,
  broadcast: broadcast_effects,
  timer: timer_effects,
  project_name: project_name_effects,
};

/** Lets the store, the stage and the workspace follow the document. Called once, when the editor starts. */
export function register_doc_effects() {
  for (const [source, table] of Object.entries(tables)) project_doc_adapter.registerEffects(table, source);
  project_doc_adapter.register_subtree_effects({ blocks: block_op_effect });
}
