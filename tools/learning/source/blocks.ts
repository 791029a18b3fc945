/** Words for the common blocks, so that a script reads as on the workspace. Any other is written with `block`. */
import { type BlockSource, block, type Named, named, type Part } from './script.ts';

/**
 * The blocks inside another block, in the order in which they run.
 */
type Body = BlockSource[];
/** A string is a text of the work. */
type Value = number | string | BlockSource;
/**
 * Leaves out plain strings, so that a text cannot slip into a number's input.
 */
type Amount = number | BlockSource;

/**
 * A bare string in a part counts as a menu's value and stays untranslated, so texts have to be
 * wrapped: 'Hi' becomes { kind: 'text', name: 'Hi' }. Numbers and blocks pass unchanged.
 */
const value = (given: Value): Part => (typeof given === 'string' ? named('text', given) : given);
/** The menus' own entries, such as "__self", "__mouse" and "__edge", are no names. */
const actor = (name: string) => (name.startsWith('__') ? name : named('actor', name));
/**
 * Lists go by this kind too; see `append` and `item_of`.
 */
const variable = (name: string) => named('variable', name);
/**
 * Gives inputs their counted names: 'ADD' with two parts makes ADD0 and ADD1. No parts make an
 * empty object, which adds nothing when spread.
 */
const numbered = (prefix: string, parts: Part[]) => Object.fromEntries(parts.map((part, i) => [prefix + i, part]));

/** Blocks say "increase" or "decrease", and no child reads "increase by -5". */
const signed = (menu: string, input: string, by: Amount) =>
  typeof by === 'number' && by < 0 ? { [menu]: 'decrease', [input]: -by } : { [menu]: 'increase', [input]: by };

// Events. The blocks of the first two hang below them; all other hats hold theirs.

export const on_start = () => block('start_on_click');
export const on_scene = () => block('on_running_group_activated');
export const on_click = (...DO: Body) => block('sprite_on_tap', { actor: '__self', type: 'mouse_click', DO });

/**
 * Tied to `broadcast` by nothing but the same name; a misspelt one is still a valid message that
 * nobody sends.
 */
export const on_message = (name: string, ...DO: Body) => block('self_listen', { message: named('message', name), DO });
export const broadcast = (name: string) => block('self_broadcast', { message: named('message', name) });
export const broadcast_and_wait = (name: string) =>
  block('self_broadcast_and_wait', { message: named('message', name) });
export const go_to_scene = (name: string) => block('switch_to_screen', { screen: named('scene', name) });
export const restart = () => block('restart');
/**
 * The menu's value is the place in this array, as a string: 'all' is "0" and 'my others' is "2".
 * Reordering the array would change what scripts stop.
 */
export const stop = (scripts: 'all' | 'this' | 'my others' | 'other actors') =>
  block('stop', { scope: String(['all', 'this', 'my others', 'other actors'].indexOf(scripts)) });
export const on_clone = (...DO: Body) => block('start_as_a_mirror', { DO });
/**
 * Without a name it clones the actor that runs it. With one, as in clone('Sparkle'), the new clone
 * belongs to that other actor, whose `on_clone` then runs.
 */
export const clone = (name = '__self') => block('mirror', { sprite: actor(name) });
export const delete_clone = () => block('dispose_clone');

// Control

export const forever = (...DO: Body) => block('repeat_forever', { DO });
export const repeat = (times: Amount, ...DO: Body) => block('repeat_n_times', { times, DO });
export const until = (condition: BlockSource, ...DO: Body) => block('repeat_forever_until', { condition, DO });
export const if_then = (IF0: BlockSource, ...DO0: Body) => block('controls_if', { IF0, DO0 });
/**
 * Takes both branches as arrays, since only one body could be a rest parameter. The mutation gives
 * the block its ELSE input, which a plain `controls_if` does not have.
 */
export const if_else = (IF0: BlockSource, DO0: Body, ELSE: Body) =>
  block('controls_if', { IF0, DO0, ELSE }, '<mutation else="1"/>');
export const wait = (time: Amount) => block('wait', { time });
export const wait_until = (condition: BlockSource) => block('wait_until', { condition });
/** Needs the toolbox switch "advanced". */
export const at_once = (...DO: Body) => block('warp', { DO });

// Motion

export const forward = (steps: Amount) => block('self_go_forward', { steps });
export const turn = (degrees: Amount) => block('self_rotate', { degrees });
export const point = (degrees: Amount) => block('self_point_towards', { degrees });
export const face = (name: string) => block('self_face_to', { sprite: actor(name) });
export const shake = (time: Amount) => block('self_shake', { time });

export const go_to = (x: Amount, y: Amount) => block('self_move_to', { x, y });
/** Also "__pointer" and "__random". */
export const go_to_actor = (name: string) => block('self_move_specify', { target: actor(name) });
export const glide = (time: Amount, x: Amount, y: Amount) => block('self_glide_to', { time, x, y });
/**
 * The keys of the parts are the blocks' own field names, so 'coordinary' has to keep its spelling.
 */
export const set_x = (to: Amount) => block('self_set_position', { coordinary: 'x', value: to });
export const set_y = (to: Amount) => block('self_set_position', { coordinary: 'y', value: to });
const change_place = (coordinary: string) => (by: Amount) =>
  block('self_change_coordinate', { coordinary, ...signed('increase', 'value', by) });
/**
 * change_x(-6) makes { coordinary: 'x', increase: 'decrease', value: 6 }: the menu itself is
 * called 'increase', whichever way it is set.
 */
export const change_x = change_place('x');
export const change_y = change_place('y');
export const glide_y = (time: Amount, by: Amount) =>
  block('self_glide_coordinate', { time, coordinary: 'y', ...signed('increase', 'value', by) });

// Looks

/** By its name, or by its number. */
export const set_style = (style: string | BlockSource) =>
  block('set_costume', { index: typeof style === 'string' ? named('style', style) : style });
/**
 * Passes no parts, so the block's menu stays as it is in the toolbox.
 */
export const next_style = () => block('self_prev_next_style');
export const show = () => block('self_appear');
export const hide = () => block('self_disappear');
export const fade_in = (time: Amount) => block('self_gradually_show_hide', { time, is_show: 'show' });
export const fade_out = (time: Amount) => block('self_gradually_show_hide', { time, is_show: 'hide' });
export const say = (text: Value, time: Amount) => block('self_dialog', { text: value(text), time });
export const keep_saying = (text: Value) => block('self_dialog_wait', { text: value(text) });
export const set_size = (scale: Amount) => block('set_scale', { scale });
export const change_size = (by: Amount) => block('self_change_scale_2', signed('increase', 'scale', by));
/**
 * The menu's values are digits in strings. The keys serve as the type of `effect`, so a new entry
 * here is at once allowed in both functions below.
 */
const EFFECTS = { hue: '0', transparency: '1', brightness: '2' };
export const set_effect = (effect: keyof typeof EFFECTS, val: Amount) =>
  block('self_set_effect_2', { scope: EFFECTS[effect], val });
export const change_effect = (effect: keyof typeof EFFECTS, by: Amount) =>
  block('self_change_effect_3', { scope: EFFECTS[effect], ...signed('increase', 'steps', by) });
export const clear_effects = () => block('self_clear_effects');
export const to_front = () => block('set_theatre_layer', { layer: 'peak' });

// Sound

export const play = (sound: string) => block('play_audio_2', { audio: named('sound', sound) });
export const play_to_end = (sound: string) => block('play_audio_and_wait_2', { audio: named('sound', sound) });
export const stop_sounds = () => block('stop_audio_2', { audio: 'all' });
export const play_piece = (piece: string) => block('play_midimusic', { midimusic: named('piece', piece) });
export const play_piece_to_end = (piece: string) =>
  block('play_midimusic_till_end', { midimusic: named('piece', piece) });

// Pen

export const pen_down = () => block('self_pen_down');
export const pen_up = () => block('self_pen_up');

export const pen_size = (size: Amount) => block('self_set_pen_size', { size });
/**
 * The colour stays a plain string; wrapped by `value` it would become a text to translate.
 */
export const pen_color = (color: string) => block('self_set_pen_color', { color });
export const change_pen_hue = (by: Amount) =>
  block('self_change_pen_color_property_2', { scope: 'hue', ...signed('increase', 'steps', by) });

// Sensing

export const touching = (other: string) => block('bump', { sprite1: '__self', sprite2: actor(other) });
export const mouse_is_down = () => block('mouse_down', { mouse_event_type: 'down' });
/**
 * The key's code goes into a menu, so the number is turned into a string.
 */
export const key_is_down = (code: number) => block('check_key', { key: String(code) });
export const mouse_x = () => block('get_mouse_info', { position: 'x' });
export const mouse_y = () => block('get_mouse_info', { position: 'y' });
export const distance_to = (name: string) => block('self_distance_to', { sprite: actor(name) });
const property =
  (attribute: string) =>
  (name = '__self') =>
    block('get_3', { sprite: actor(name), attribute });
/**
 * These are functions, not blocks: y_of() reads the actor's own y and y_of('Velmora') that of
 * another, so the brackets are needed even without a name.
 */
export const x_of = property('0');
export const y_of = property('1');
export const style_number_of = property('2');
export const direction_of = property('3');

// Operators

const operator = (type: string, OP: string) => (A: Value, B: Value) => block(type, { OP, A: value(A), B: value(B) });
export const plus = operator('math_arithmetic', 'ADD');
export const minus = operator('math_arithmetic', 'MINUS');
export const times = operator('math_arithmetic', 'MULTIPLY');
export const divided = operator('math_arithmetic', 'DIVIDE');
export const equal = operator('logic_compare', 'EQ');
/**
 * less(y_of(), -480) becomes a `logic_compare` with OP 'LT', the block as A and -480 as B. A
 * string on either side becomes a text of the work.
 */
export const less = operator('logic_compare', 'LT');
export const greater = operator('logic_compare', 'GT');

export const or = operator('logic_operation', 'OR');
export const not = (BOOL: BlockSource) => block('logic_negate', { BOOL });
export const random = (a: Amount, b: Amount) => block('random', { a, b });
/**
 * The mutation's count has to match the inputs: two texts give ADD0, ADD1 and items="2".
 */
export const join = (...texts: Value[]) =>
  block('text_join', numbered('ADD', texts.map(value)), `<mutation items="${texts.length}"/>`);

// Variables and lists

export const get = (name: string) => block('variables_get', { VAR: variable(name) });
export const set = (name: string, to: Value) => block('variables_set', { VAR: variable(name), VALUE: value(to) });
/**
 * A negative number flips the menu: change('lives', -1) stores 'decrease' and 1. A block's result
 * is not known here, so it goes in under 'increase' whatever its sign. The variable's field is
 * `valname` here, not `VAR`.
 */
export const change = (name: string, by: Amount) =>
  block('change_variable', { valname: variable(name), ...signed('method', 'n', by) });
export const show_variable = (name: string) => block('show_hide_variable', { FUNC: 'show', VAR: variable(name) });

export const append = (list: string, item: Value) => block('lists_append', { VAR: variable(list), VALUE: value(item) });
export const item_of = (list: string, INDEX: Amount) => block('lists_get_value', { VAR: variable(list), INDEX });
export const length_of = (list: string) => block('lists_length', { VAR: variable(list) });

// Functions

const text = (name: string): Named => named('text', name);

/**
 * Two parameters give the inputs PARAMS0 and PARAMS1 and a mutation with two `<arg/>`. The names
 * in `parameters` are those that `parameter` reads in the body, and their order is the one in
 * which `call` has to give its values.
 */
export function define(name: string, parameters: string[], ...STACK: Body) {
  const heads = parameters.map((one) => block('procedures_2_stable_parameter', { param_name: text(one) }));
  // Without parameters this is undefined, and `block` then leaves the mutation out.
  const mutation = parameters.length > 0 ? `<mutation>${'<arg/>'.repeat(parameters.length)}</mutation>` : undefined;
  return block('procedures_2_defnoreturn', { NAME: text(name), ...numbered('PARAMS', heads), STACK }, mutation);
}
export const parameter = (name: string) => block('procedures_2_parameter', { param_name: text(name) });

/** "{{…}}" in a mutation is a text of the work. */
function call_block(type: string, name: string, values: Record<string, Value>) {
  // One shadow for each parameter, in the order of the object's keys. JavaScript puts keys that
  // look like whole numbers first, so a parameter named '2' would lose its place.
  const parameters = Object.keys(values).map((one) => `<procedures_2_parameter_shadow name="{{${one}}}" value="0"/>`);
  const mutation = `<mutation name="{{${name}}}">${parameters.join('')}</mutation>`;
  // Object.values runs in the same order as the keys above, which keeps each ARG with its shadow:
  // { petals: 12, size: 18 } gives ARG0 = 12 and ARG1 = 18. No values give no inputs.
  return block(type, numbered('ARG', Object.values(values).map(value)), mutation);
}
/** The values go by the parameters' names, in their order. */
export const call = (name: string, values: Record<string, Value> = {}) =>
  call_block('procedures_2_callnoreturn', name, values);
