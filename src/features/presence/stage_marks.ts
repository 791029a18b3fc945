import { app_store } from '#app/store/app_store.ts';
import { get_stage_facade } from '#stage/facade/stage_facade.ts';

let is_on_stage = false;

/** The frames around co-editors' actors show only while the pointer is over the stage. */
export function set_op_stage_state(is_over: boolean) {
  if (is_over === is_on_stage || (is_over && !app_store.get_state().project_state.is_coll_work)) return;
  is_on_stage = is_over;
  get_stage_facade().set_coll_actor_state(!is_over);
}

export function reapply_coll_actor_state() {
  if (is_on_stage) get_stage_facade().set_coll_actor_state(false);
}
