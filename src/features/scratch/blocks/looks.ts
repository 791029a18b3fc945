import { look_up, STAGE_SCALE } from '../scratch_values.ts';
import { arithmetic, block, holding, number, socket } from './block_xml.ts';
import { doubled, negated, properties, times } from './properties.ts';
import type { Converter, Converters, SourceBlock } from './source_block.ts';

/** Degrees in a step of effects and older pens, which have 200 to the circle of colours. */
const HUE_STEP = 1.8;
const EFFECTS = { COLOR: '0', GHOST: '1', BRIGHTNESS: '2', PIXELATE: '3', FISHEYE: '5', WHIRL: '5', MOSAIC: '7' };
/** Scratch counts cells in tenths of its pixels, and a twist in single degrees. */
const EFFECT_STEPS: Record<string, number> = { COLOR: HUE_STEP, PIXELATE: STAGE_SCALE / 10, FISHEYE: 0.1, WHIRL: 0.1 };
/** The brightness of an image as it is, which is 0 in Scratch. */
const USUAL_BRIGHTNESS = 100;

const with_effect =
  (type: string, input: string, scratch_input: string): Converter =>
  (source) => {
    const effect = source.field('EFFECT').toUpperCase();
    const scope = look_up(EFFECTS, effect);
    if (scope === undefined) return undefined;
    const step = look_up(EFFECT_STEPS, effect);
    const value = source.number(scratch_input);
    if (effect === 'BRIGHTNESS' && input === 'val')
      return block(type, { scope, val: holding(arithmetic(value, 'ADD', number(USUAL_BRIGHTNESS))) });
    return block(type, { scope, [input]: step ? times(value, step) : value });
  };

function switch_costume(source: SourceBlock) {
  const name = source.literal('COSTUME');
  const style_id = source.scope.style_ids.get(name);
  // One that has been deleted is passed over by its name. Picked from the menu, it would end the program.
  const given = source.reporter('COSTUME') ?? (style_id === undefined ? block('text', { TEXT: name }) : undefined);
  return block('set_costume', { index: socket('get_current_costume', { style_id: style_id ?? '?' }, given) });
}

export const looks_converters: Converters = {
  looks_sayforsecs: (b) => block('self_dialog', { type: 'say', text: b.text('MESSAGE'), time: b.number('SECS') }),
  looks_say: (b) => block('self_dialog_wait', { type: 'say', text: b.text('MESSAGE') }),
  looks_thinkforsecs: (b) => block('self_dialog', { type: 'think', text: b.text('MESSAGE'), time: b.number('SECS') }),
  looks_think: (b) => block('self_dialog_wait', { type: 'think', text: b.text('MESSAGE') }),
  looks_switchcostumeto: switch_costume,
  looks_nextcostume: () => block('self_next_style'),
  looks_changesizeby: (b) => block('self_change_scale_2', { increase: 'increase', scale: b.number('CHANGE') }),
  looks_setsizeto: (b) => block('set_scale', { scale: b.number('SIZE') }),
  looks_changeeffectby: with_effect('self_change_effect_2', 'steps', 'CHANGE'),
  looks_seteffectto: with_effect('self_set_effect_2', 'val', 'VALUE'),
  looks_cleargraphiceffects: () => block('self_clear_effects'),
  looks_show: () => block('self_appear'),
  looks_hide: () => block('self_disappear'),
  looks_gotofrontback: (b) =>
    block('set_theatre_layer', { layer: b.field('FRONT_BACK') === 'front' ? 'peak' : 'bottom' }),
  looks_goforwardbackwardlayers: (b) =>
    block('self_change_layer', {
      n: b.field('FORWARD_BACKWARD') === 'backward' ? negated(b.number('NUM')) : b.number('NUM'),
    }),
  looks_costumenumbername: (b) =>
    properties[b.field('NUMBER_NAME') === 'name' ? 'costume name' : 'costume #']('__self'),
  looks_size: () => properties.size('__self'),
};

/** With the factor of their values: a pen has its full colour at brightness 100 in Scratch, and at 50 here. */
const PEN_PROPERTIES = {
  color: ['hue', 2 * HUE_STEP],
  saturation: ['saturation', 1],
  brightness: ['brightness', 0.5],
  transparency: ['alpha', 1],
} satisfies Record<string, [scope: string, factor: number]>;
const with_pen_property =
  (type: string, input: string): Converter =>
  (source) => {
    const [scope, factor] = look_up(PEN_PROPERTIES, source.menu('COLOR_PARAM')) ?? PEN_PROPERTIES.color;
    const value = source.number('VALUE');
    return block(type, { scope, [input]: factor === 1 ? value : times(value, factor) });
  };

export const pen_converters: Converters = {
  pen_clear: () => block('clear_drawing'),
  pen_stamp: () => block('image_stamp'),
  pen_penUp: () => block('self_pen_up'),
  pen_penDown: () => block('self_pen_down'),
  pen_setPenColorToColor: (b) => block('self_set_pen_color', { color: b.colour('COLOR') }),
  pen_changePenColorParamBy: with_pen_property('self_change_pen_color_property', 'steps'),
  pen_setPenColorParamTo: with_pen_property('self_set_pen_color_property', 'val'),
  pen_changePenSizeBy: (b) => block('self_change_pen_size', { steps: doubled(b.number('SIZE')) }),
  pen_setPenSizeTo: (b) => block('self_set_pen_size', { size: doubled(b.number('SIZE')) }),
  pen_changePenHueBy: (b) =>
    block('self_change_pen_color_property', { scope: 'hue', steps: times(b.number('HUE'), HUE_STEP) }),
  pen_changePenShadeBy: (b) =>
    block('self_change_pen_color_property', { scope: 'brightness', steps: b.number('SHADE') }),
  pen_setPenHueToNumber: (b) =>
    block('self_set_pen_color_property', { scope: 'hue', val: times(b.number('HUE'), HUE_STEP) }),
  pen_setPenShadeToNumber: (b) => block('self_set_pen_color_property', { scope: 'brightness', val: b.number('SHADE') }),
};
