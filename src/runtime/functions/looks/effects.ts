import { clamp, is_finite } from '#app/utils/numbers.ts';
import type { EffectName } from '#stage/effects/effect_table.ts';
import type { StageTarget } from '#stage/objects/stage_target.ts';
import type { DomainFunction } from '#vorn';
import { domain_error } from '../domain_error.ts';
import { check_ascii_support } from '../entity_properties.ts';
import type { FunctionParts, FunctionTable } from '../function_parts.ts';
import { get_background_or_actor } from '../stage_targets.ts';

const TRANSPARENCY = '1';
const GREY = '6';
const ASCII = '7';

/** By the codes of the blocks' menu. */
const effects: Record<string, EffectName> = {
  0: 'hue',
  2: 'brightness',
  3: 'pixelate',
  4: 'displacement',
  5: 'twist',
  [GREY]: 'saturate',
  [ASCII]: 'ascii',
};

/** Gives the new value for the one that was there. */
type Change = (value: number) => number;

function change_effect(target: StageTarget, scope: string, change: Change) {
  if (scope === TRANSPARENCY) {
    target.set_alpha(clamp(1 - change(100 * (1 - target.get_alpha())) / 100, 0, 1));
    return;
  }
  const name = effects[scope];
  if (!name || target.body?.takes_effects() === false) return;
  const { value: own_effects, is_error } = target.get_effects();
  if (is_error(own_effects)) throw domain_error('do_not_support_effect');
  const value = own_effects.get_effect(name);
  // The more grey, the less colour.
  own_effects.set_effect(name, scope === GREY ? clamp(0 - change(0 - value), -100, 0) : change(value));
}

/** Effects on the images of actors and backgrounds. */
export function effect_domain_functions({ stage }: FunctionParts): FunctionTable {
  const by = (
    value_name: string,
    get_change: (by: number, args: Record<string, unknown>) => Change | undefined,
  ): DomainFunction => {
    return (args, _interpreter_id, entity_id) => {
      const target = get_background_or_actor(stage, entity_id);
      const value = args[value_name];
      const change = is_finite(value) && get_change(value, args);
      if (!target || !change || (args.scope === ASCII && !(check_ascii_support() && value >= 1))) return;
      change_effect(target, String(args.scope), change);
    };
  };
  const set = by('val', (to) => () => to);
  const increase = by('steps', (steps) => (value) => value + steps);

  return {
    self_set_effect_2: set,
    self_change_effect_3: by('steps', (steps, { increase }) => {
      if (increase === 'decrease') return (value) => value - steps;
      return increase === 'increase' ? (value) => value + steps : undefined;
    }),
    self_clear_effects(_args, _interpreter_id, entity_id) {
      const target = get_background_or_actor(stage, entity_id);
      target?.set_alpha(1);
      const effects = target?.get_effects();
      if (effects && !effects.is_error(effects.value)) effects.value.disable_effects();
    },

    // Of older projects.
    self_set_effect: set,
    self_change_effect: increase,
    self_change_effect_2: increase,
  };
}
