import { look_up } from '../scratch_values.ts';
import { block, socket } from './block_xml.ts';
import { doubled, negated, properties } from './properties.ts';
import type { Converter, Converters, SourceBlock } from './source_block.ts';

const EFFECTS = { COLOR: '0', GHOST: '1', BRIGHTNESS: '2', PIXELATE: '3', FISHEYE: '5', WHIRL: '5', MOSAIC: '7' };

const with_effect =
  (type: string, input: string, scratch_input: string): Converter =>
  (source) => {
    const scope = look_up(EFFECTS, source.field('EFFECT').toUpperCase());
    return scope === undefined ? undefined : block(type, { scope, [input]: source.number(scratch_input) });
  };

function switch_costume(source: SourceBlock) {
  const style_id = source.scope.style_ids.get(source.literal('COSTUME')) ?? '?';
  return block('set_costume', { index: socket('get_current_costume', { style_id }, source.reporter('COSTUME')) });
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

const PEN_PROPERTIES = { color: 'hue', saturation: 'saturation', brightness: 'brightness', transparency: 'alpha' };
const pen_property = (source: SourceBlock) => look_up(PEN_PROPERTIES, source.menu('COLOR_PARAM')) ?? 'hue';

export const pen_converters: Converters = {
  pen_clear: () => block('clear_drawing'),
  pen_stamp: () => block('image_stamp'),
  pen_penUp: () => block('self_pen_up'),
  pen_penDown: () => block('self_pen_down'),
  pen_setPenColorToColor: (b) => block('self_set_pen_color', { color: b.colour('COLOR') }),
  pen_changePenColorParamBy: (b) =>
    block('self_change_pen_color_property', { scope: pen_property(b), steps: b.number('VALUE') }),
  pen_setPenColorParamTo: (b) =>
    block('self_set_pen_color_property', { scope: pen_property(b), val: b.number('VALUE') }),
  pen_changePenSizeBy: (b) => block('self_change_pen_size', { steps: doubled(b.number('SIZE')) }),
  pen_setPenSizeTo: (b) => block('self_set_pen_size', { size: doubled(b.number('SIZE')) }),
  pen_changePenHueBy: (b) => block('self_change_pen_color_property', { scope: 'hue', steps: b.number('HUE') }),
  pen_changePenShadeBy: (b) =>
    block('self_change_pen_color_property', { scope: 'brightness', steps: b.number('SHADE') }),
  pen_setPenHueToNumber: (b) => block('self_set_pen_color_property', { scope: 'hue', val: b.number('HUE') }),
  pen_setPenShadeToNumber: (b) => block('self_set_pen_color_property', { scope: 'brightness', val: b.number('SHADE') }),
};
