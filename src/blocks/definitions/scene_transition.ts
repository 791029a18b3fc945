import type { Block } from '#plyk';
import { is_english } from './building/block_language.ts';
import { blocks_of, statement } from './building/block_table.ts';
import { choice, type InputPart, image_part, label } from './building/changing_inputs.ts';
import { choices } from './building/options.ts';

const transitions = choices(
  ['SCENE_TRANSITION_SLIDE', 'slide'],
  ['SCENE_TRANSITION_BOUNCE', 'bounce'],
  ['SCENE_TRANSITION_FADEINOUT', 'fadeInOut'],
  ['SCENE_TRANSITION_DISTROT', 'distrot'],
  ['SCENE_TRANSITION_NONE', 'none'],
);
/** The text says from where the new scene comes, the value where it goes. */
const directions = choices(
  ['SCENE_TRANSITION_UP', 'down'],
  ['SCENE_TRANSITION_DOWN', 'up'],
  ['SCENE_TRANSITION_LEFT', 'right'],
  ['SCENE_TRANSITION_RIGHT', 'left'],
);

/** Only what moves in comes from a side. */
const has_direction = (block: Block) => ['slide', 'bounce'].includes(block.get_field_value('transition') ?? 'slide');

function transition_inputs(block: Block): InputPart[] {
  const transition = choice('transition', transitions);
  const direction = has_direction(block) ? [choice('direction', directions)] : [];
  return [
    label('SET_SCENE_TRANSITION'),
    ...(is_english() ? [transition, ...direction] : [...direction, transition]),
    image_part('BLOCK_EVENTS_ICON'),
  ];
}

export const scene_transition_block = blocks_of('EVENTS_HUE', {
  set_scene_transition: { ...statement(''), layout: transition_inputs },
});
