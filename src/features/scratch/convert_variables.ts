import { v4 as new_id } from 'uuid';
import { record_defaults as defaults } from '#coll';
import type { CloudVariableRecord, VariableRecord } from '#document/project_document.ts';
import type { Sb3Monitor, Sb3Target } from './sb3_project.ts';
import { STAGE_SCALE, typed_value } from './scratch_values.ts';

/** A variable or list, with what the scripts of the Scratch project call it. */
export type ConvertedVariable = { scratch_id: string; scratch_name: string } & (
  | { kind: 'variable' | 'list'; record: VariableRecord }
  | { kind: 'cloud'; record: CloudVariableRecord }
);

/** Those of copied sprites have the same id. */
export function monitors_by_id(monitors: Sb3Monitor[]) {
  const by_id = new Map<string, Sb3Monitor[]>();
  for (const monitor of monitors) {
    const same = by_id.get(monitor.id);
    if (same) same.push(monitor);
    else by_id.set(monitor.id, [monitor]);
  }
  return by_id;
}

/** All get new ids: a duplicated sprite has those of its original. */
export function convert_variables(
  target: Sb3Target,
  entity_id: string,
  monitors: ReturnType<typeof monitors_by_id>,
): ConvertedVariable[] {
  const owner = target.isStage ? { is_global: true } : { is_global: false, current_entity: entity_id };
  const monitor_of = (scratch_id: string) =>
    monitors.get(scratch_id)?.find(({ spriteName }) => (spriteName ?? target.name) === target.name);
  const shown = (monitor?: Sb3Monitor) => ({
    id: new_id(),
    scale: 1,
    visible: monitor?.visible ?? false,
    position: { x: STAGE_SCALE * (monitor?.x ?? 0), y: STAGE_SCALE * (monitor?.y ?? 0) },
  });

  const variables = Object.entries(target.variables).map(
    ([scratch_id, [label, value, is_cloud]]): ConvertedVariable => {
      const name = String(label);
      const known_as = { scratch_id, scratch_name: name };
      const common = shown(monitor_of(scratch_id));
      if (is_cloud && target.isStage) {
        // Loading drops a cloud variable without a cvid. The service learns this one when the project is saved.
        const record = { ...common, cvid: new_id(), type: 'public' as const, name: name.replace(/^☁ /, '') };
        return { ...known_as, kind: 'cloud', record };
      }
      const record = { ...defaults.variable(), ...owner, ...common, name, value: typed_value(value) };
      return { ...known_as, kind: 'variable', record };
    },
  );
  const lists = Object.entries(target.lists).map(([scratch_id, [label, items]]): ConvertedVariable => {
    const name = String(label);
    const monitor = monitor_of(scratch_id);
    const offset = { x: monitor?.width ?? 0, y: monitor?.height ?? 0 };
    const list = { type: 'list' as const, name, value: items.map(typed_value), offset };
    return {
      scratch_id,
      scratch_name: name,
      kind: 'list',
      record: { ...defaults.variable(), ...owner, ...shown(monitor), ...list },
    };
  });
  return [...variables, ...lists];
}
