import { clamp } from '#app/utils/numbers.ts';
import { get_group_info } from '#runtime/control/run_lookups.ts';
import type { StageTarget } from '#stage/objects/stage_target.ts';
import type { CallContext, DomainFunction, RuntimeTask } from '#vorn';
import { domain_error } from '../domain_error.ts';
import type { FunctionParts, FunctionTable } from '../function_parts.ts';
import { get_background_or_actor } from '../stage_targets.ts';

/** Shows and hides, at once or slowly. */
export function visibility_domain_functions({ stage, input }: FunctionParts): FunctionTable {
  /** What hides can be held no longer. */
  function set_visibility(id: string, target: StageTarget, visible: boolean) {
    target.set_visible(visible);
    if (visible) return;
    stage.events.emit_break_event(id);
    input.release_target(id);
  }

  function fade(id: string, target: StageTarget, visible: boolean, lifetime: number): Partial<RuntimeTask> | undefined {
    if (visible && target.get_visible()) return undefined;
    if (visible) {
      if (target.get_alpha() === 1) target.set_alpha(0);
      target.set_visible(true);
    }
    const change = (visible ? 1 : 0) - target.get_alpha();
    return {
      lifetime,
      on_tick: (elapsed) => target.set_alpha(clamp(target.get_alpha() + (change * elapsed) / lifetime, 0, 1)),
      on_end() {
        target.set_alpha(1);
        if (!visible) set_visibility(id, target, false);
      },
    };
  }

  /** The script waits as long as it lasts. */
  function show_or_hide(
    ids: readonly string[],
    visible: boolean,
    time: unknown,
    script: Pick<RuntimeTask, 'entity_id' | 'interpreter_id'>,
    { runtime_manager }: CallContext,
  ) {
    for (const id of ids) {
      const target = get_background_or_actor(stage, id);
      if (!target) continue;
      if (time === undefined || time === 0) set_visibility(id, target, visible);
      else if (typeof time === 'number' && !Number.isNaN(time)) {
        const task = fade(id, target, visible, 1000 * time);
        if (task) runtime_manager.add_task({ ...task, ...script, blocking: true });
      }
    }
  }

  const self =
    (is_shown: (args: Record<string, unknown>) => boolean): DomainFunction =>
    (args, interpreter_id, entity_id, context) =>
      show_or_hide([entity_id], is_shown(args), args.time, { entity_id, interpreter_id }, context);

  return {
    self_appear: self(() => true),
    self_disappear: self(() => false),
    self_gradually_show_hide: self(({ is_show }) => is_show === 'show'),
    set_entity_show_hide({ sprite, type, time }, interpreter_id, entity_id, context) {
      const id = String(sprite);
      const group = get_group_info(id);
      const ids = (group.length ? group : [id]).filter((one) => get_background_or_actor(stage, one));
      if (!ids.length) throw domain_error('set_entity_show_hide');
      const way = String(type);
      show_or_hide(ids, way.endsWith('show'), time, { entity_id, interpreter_id }, context);
    },

    // Of older projects.
    self_gradually_appear: self(() => true),
    self_gradually_disappear: self(() => false),
  };
}
