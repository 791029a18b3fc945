import { os_kind } from '#app/device/device_detect.ts';
import { round2, to_degrees } from '#app/utils/numbers.ts';
import { project_doc_adapter } from '#document/store/project_doc_store.ts';
import type { StageActor } from '#stage/actors/stage_actor.ts';
import { type EffectName, effects } from '#stage/effects/effect_table.ts';
import type { StageTarget } from '#stage/objects/stage_target.ts';
import type { StageScene } from '#stage/scenes/stage_scene.ts';
import { get_entity_styles_dict } from '../control/run_lookups.ts';
import { show_function_notice } from './messages.ts';

/** The codes by which blocks name what they ask of an actor or scene. */
const EntityPropertyKey = {
  x: '0',
  y: '1',
  style_index: '2',
  rotation: '3',
  style_name: '4',
  size: '5',
  volume: '6',
  color: '7',
  alpha: '8',
  brightness: '9',
  pixelate: '10',
  displacement: '11',
  twist: '12',
  grey: '13',
  ascii: '14',
  speed: '15',
  width: '16',
  height: '17',
} as const;

export type StageEntity = StageActor | StageScene;

export const is_scene = (entity: StageEntity): entity is StageScene => 'background' in entity;

/** A clone wears the styles of the actor that it was made from. */
export const get_style_owner_id = (entity: StageEntity) =>
  (is_scene(entity) ? undefined : entity.get_prototype_actor_id()) ?? entity.id;

/** The ids of an entity's styles, as the user has ordered them. */
export function get_entity_styles_order(entity_id: string): readonly string[] {
  const theatre = project_doc_adapter.getDoc()?.theatre;
  return (theatre?.actors[entity_id] ?? theatre?.scenes[entity_id])?.styles ?? [];
}

export function get_entity_name(entity_id: string): string {
  const theatre = project_doc_adapter.getDoc()?.theatre;
  return theatre?.actors[entity_id]?.name ?? theatre?.scenes[entity_id]?.name ?? '';
}

export const get_current_style_id = (entity: StageEntity) =>
  is_scene(entity) ? entity.background.get_texture_id() : entity.get_current_style()?.style_id;

function style_name(entity: StageEntity) {
  const current = get_current_style_id(entity);
  const styles = [...get_entity_styles_dict(get_style_owner_id(entity))];
  return styles.find(([, id]) => id === current)?.[0];
}

function style_number(entity: StageEntity) {
  const current = get_current_style_id(entity);
  return current && get_entity_styles_order(get_style_owner_id(entity)).indexOf(current) + 1;
}

/** Nothing for what an entity does not have. */
export function get_scene_or_actor_property(entity: StageEntity, key: unknown): number | string | undefined {
  const target = is_scene(entity) ? entity.background : entity;
  switch (key) {
    case EntityPropertyKey.x:
      return round2(target.get_position().x);
    case EntityPropertyKey.y:
      return round2(target.get_position().y);
    case EntityPropertyKey.rotation:
      return round2(to_degrees(target.get_rotation()));
    case EntityPropertyKey.size:
    case EntityPropertyKey.width:
      return round2(100 * target.get_scale().x);
    case EntityPropertyKey.height:
      return round2(100 * target.get_scale().y);
    case EntityPropertyKey.alpha:
      return target.get_visible() ? round2(100 * (1 - target.get_alpha())) : 100;
    case EntityPropertyKey.style_index:
      return style_number(entity);
    case EntityPropertyKey.style_name:
      return style_name(entity);
    default:
      return get_target_effect_value(target, key);
  }
}

const effects_by_key: Record<string, EffectName> = {
  [EntityPropertyKey.color]: 'hue',
  [EntityPropertyKey.brightness]: 'brightness',
  [EntityPropertyKey.pixelate]: 'pixelate',
  [EntityPropertyKey.displacement]: 'displacement',
  [EntityPropertyKey.twist]: 'twist',
  [EntityPropertyKey.grey]: 'saturate',
  [EntityPropertyKey.ascii]: 'ascii',
};

/** iOS has no ASCII effect; there the user is told so. */
export function check_ascii_support(): boolean {
  if (os_kind() !== 'ios') return true;
  show_function_notice('ascii_not_support_error', 'error');
  return false;
}

/** How strong an effect is. */
function get_target_effect_value(target: StageTarget, key: unknown): number | undefined {
  const name = effects_by_key[String(key)];
  if (!name || (name === 'ascii' && !check_ascii_support())) return undefined;
  const { value: own_effects, is_error } = target.get_effects();
  const value = is_error(own_effects) ? effects[name].none : own_effects.get_effect(name);
  return round2(key === EntityPropertyKey.grey ? 0 - value : value);
}
