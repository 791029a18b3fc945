/*
 * Builds the table of blocks for an actor's styles, visibility, size, effects and layer, each from
 * a message key and its arguments. Menus used by several blocks are made once and shared. Lists
 * that depend on the open project are passed as functions, so the provider is asked when a menu
 * needs them and not when the module loads. One block has no fixed wording: its parts follow from
 * the value of its own menu, and a mutation keeps the id of the number shadow in the input that
 * comes and goes.
 */
import { escape_xml } from '#app/utils/texts.ts';
import type { Block, DropdownOption } from '#plyk';
import { Plyk } from '#plyk';
import { dial, menu, number, number_shadow, picker_shadow, project_menu, value } from './building/arguments.ts';
import { blocks_of, reporter, statement } from './building/block_table.ts';
import { choice, type InputPart, label, socket } from './building/changing_inputs.ts';
import { BlockColor, get_num_svg } from './building/option_icons.ts';
import {
  actors,
  choices,
  EMPTY_OPTION,
  group,
  groups_of_scene,
  increase_or_decrease,
  width_or_height,
} from './building/options.ts';
import { get_block_data_provider as provider } from './building/provider_slot.ts';

/**
 * The second word of a pair is the stored value, here a digit as text. Pairs may change places,
 * but a digit must stay with its effect.
 */
const effects = choices(
  ['HUE', '0'],
  ['ALPHA', '1'],
  ['BRIGHTNESS', '2'],
  ['PIXELATE', '3'],
  ['DISPLACEMENT', '4'],
  ['TWIST', '5'],
  ['GREY', '6'],
  ['ASCII', '7'],
);
const layers = choices(
  ['PEAK', 'peak'],
  ['BOTTOM', 'bottom'],
  ['PREVIOUS_LEVEL', 'previous_level'],
  ['NEXT_LEVEL', 'next_level'],
);

/**
 * A function, because the answer changes with the current entity.
 */
const styles = () => provider().get_styles_current_entity().style_name_to_id;
/**
 * The place in the list above, counted from 0, not the id of the style.
 */
const current_style = () => provider().get_styles_current_entity().selected_index;
/**
 * The style at index 0 gets the picture of a 1. The options are copied because the provider hands
 * out the same list until the project changes, and an icon set on the originals would show up in
 * its other menus.
 */
const numbered_styles = (): DropdownOption[] =>
  styles().map((style, index) => ({ ...style, icon: get_num_svg(BlockColor.style, index + 1) }));

/**
 * The first argument is the name of the field in the block, which may differ from the name of the
 * constant: `side` is read as `type`, `effect` as `scope`.
 */
const increase = menu('increase', increase_or_decrease);
const side = menu('type', width_or_height);
const effect = menu('scope', effects);
const seconds = number('time', 1, '0');

// "make ... fade in" asks for how long

function actors_and_groups(this: { source_block: Block | null }): DropdownOption[] {
  // With no actor in the scene the placeholder comes first, even when there are groups. The
  // function needs its own `this`, the field that shows the menu, to give the groups the colour of
  // the block; without a block the colour is an empty text.
  const list = actors();
  return [
    ...(list.length > 0 ? [] : [EMPTY_OPTION]),
    group('MENU_ACTOR', list),
    group('MENU_GROUP', groups_of_scene(this.source_block?.get_colour() ?? '')),
  ];
}

/**
 * The prefix `grad_` has a meaning of its own: any value that begins with it makes the block ask
 * for seconds.
 */
const ways_to_show = choices(
  ['HIDE', 'hide'],
  ['SHOW', 'show'],
  ['GRADUALLY_HIDE', 'grad_hide'],
  ['GRADUALLY_SHOW', 'grad_show'],
);

/**
 * While the field has no value the chain gives undefined, and the comparison turns that into
 * false: no time input.
 */
const is_gradual = (block: Block) => block.get_field_value('type')?.startsWith('grad_') === true;

/**
 * With `hide` the parts are SET, the actor and the way; with `grad_hide` IN, the time and SECONDS
 * stand between the last two. The menu `type` is in both forms, as the next layout is decided by
 * it.
 */
const show_hide_inputs = (block: Block): InputPart[] => [
  label('SET'),
  choice('sprite', actors_and_groups),
  ...(is_gradual(block) ? [label('IN'), socket('time', 'Number', number_shadow(1, '0')), label('SECONDS')] : []),
  choice('type', ways_to_show),
];

/** Stored beside the menu's value, which alone decides; other programs of this format read it. */
const show_hide_mutation = {
  // An example: with `grad_show` and a shadow called a1, time is a1 and need_text is true. After a
  // change to `hide` need_text is false, and time is written only if an id was remembered.
  mutationToDom(this: Block) {
    const time = this.get_input('time')?.connection;
    const shadow = time?.targetBlock();
    // Three places are tried in turn: the shadow in the input, the shadow kept by the connection
    // while another block covers it, and the id remembered from loading, for when the input is not
    // there.
    const id = (shadow?.is_shadow() ? shadow.id : time?.get_shadow_dom()?.getAttribute('id')) ?? this.cache_id.time;
    return Plyk.xml.text_to_dom(
      `<mutation${id ? ` time="${escape_xml(id)}"` : ''} need_text="${time !== undefined}"/>`,
    );
  },
  // An absent or empty id leaves the remembered one as it is.
  domToMutation(this: Block, element: Element) {
    const id = element.getAttribute('time');
    if (id) this.cache_id.time = id;
  },
};

/**
 * The keys are the types by which saved projects find their blocks, so older ones stay even where
 * two have the same definition, as self_change_effect and self_change_effect_2. The name given to
 * picker_shadow must be that of the reporter get_current_costume below.
 */
export const looks_blocks = blocks_of('APPEARANCE_HUE', {
  set_costume: statement('SET_COSTUME', value('index', ['Number', 'String'], picker_shadow('get_current_costume'))),
  self_prev_next_style: statement(
    'SELF_PREV_NEXT_STYLE',
    menu('prev_or_next', choices(['NEXT_ONE', 'next'], ['PREVIOUS_ONE', 'prev'])),
  ),
  self_appear: statement('SELF_APPEAR'),
  self_disappear: statement('SELF_DISAPPEAR'),
  self_gradually_show_hide: statement(
    'SELF_GRADUALLY_SHOW_HIDE',
    seconds,
    menu('is_show', choices(['GRADUALLY_HIDE', 'hide'], ['GRADUALLY_SHOW', 'show'])),
  ),
  set_entity_show_hide: {
    ...statement(''),
    menus: { sprite: { names: ['actor', 'group'] } },
    layout: show_hide_inputs,
    members: show_hide_mutation,
  },
  set_scale: statement('SET_SCALE', number('scale', 100, '0')),
  self_change_scale_2: statement('CHANGE_SCALE', increase, number('scale', 10)),
  set_width_height_scale: statement('SET_WIDTH_HEIGHT_SCALE', side, number('value', 100, '0')),
  add_width_height_scale_2: statement('ADD_WIDTH_HEIGHT_SCALE_2', side, increase, number('value', 10)),
  self_set_effect_2: {
    ...statement('SELF_SET_EFFECT', effect, dial('val', 10, '0,360,,false', 'exceptions="360"')),
    extensions: ['set_effect_value'],
  },
  self_change_effect_3: statement('SELF_CHANGE_EFFECT_3', effect, increase, number('steps', 10)),
  self_clear_effects: statement('CLEAR_ALL_EFFECTS'),
  set_theatre_layer: statement('SET_THEATRE_LAYER', menu('layer', layers)),
  self_flip: statement('SELF_FLIP', menu('options', choices(['HORIZONTAL', '0'], ['VERTICAL', '1']))),

  // Stands in inputs only.
  get_current_costume: reporter(
    ['String', 'Number'],
    '%1',
    project_menu('style_id', 'style', numbered_styles, current_style),
  ),

  // Of older projects; the toolbox offers them no more.
  add_width_height_scale: statement('ADD_WIDTH_HEIGHT_SCALE', side, number('value', 10)),
  self_set_effect: statement('SELF_SET_EFFECT', effect, number('val', 10)),
  self_change_effect: statement('SELF_CHANGE_EFFECT', effect, number('steps', 10)),
  self_change_effect_2: statement('SELF_CHANGE_EFFECT', effect, number('steps', 10)),
  set_top: statement('SET_TOP'),
  self_change_layer: statement('LAYER_MOVE_UP', number('n', 1)),
  set_costume_by_id: statement('SET_COSTUME_BY_ID', project_menu('sid', 'style', styles, current_style)),
  set_costume_by_index: statement('SET_COSTUME_BY_INDEX', number('index', 1, '0')),
  self_next_style: statement('SELF_NEXT_STYLE'),
  self_gradually_appear: statement('SELF_GRADUALLY_APPEAR', seconds),
  self_gradually_disappear: statement('SELF_GRADUALLY_DISAPPEAR', seconds),
  self_change_scale: statement('ADD_SCALE', number('scale', 10)),
  self_change_size: statement(
    'ADD_SCALE',
    menu('type', choices(['SCALE', 'scale'], ['WIDTH', 'width'], ['HEIGHT', 'height'])),
    number('scale', 10),
  ),
});
