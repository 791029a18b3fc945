// A small vocabulary to try the engine with: every shape and every way a field can stand.
import { type BlockArgument, type BlockDefinition, Plyk } from '#plyk';

/**
 * Without a check the key is left out altogether: value('times', 'Number') carries check 'Number',
 * value('style_id') only type and name.
 */
const value = (name: string, check?: string): BlockArgument => ({ type: 'input_value', name, ...(check && { check }) });
/**
 * The definitions with a mouth share this one object, so nothing may change it in place.
 */
const mouth = { type: 'input_statement', name: 'DO' };
/**
 * An option is both label and stored value, so rewording 'score' also changes what stored blocks
 * have to contain.
 */
const menu = (name: string, ...options: string[]): BlockArgument => ({
  type: 'field_dropdown',
  name,
  options: options.map((option) => [option, option]),
});

const head = (sign: string) => ({ type: 'field_icon', is_head: true, src: sign, width: 38, height: 38, alt: '*' });

/**
 * The encoding is needed because a bare # would start a fragment and cut the image short: #fff
 * goes in as %23fff. With evenodd an outline inside another becomes a hole, as the second one in
 * KEY does.
 */
const image = (sign: string) =>
  `data:image/svg+xml,${encodeURIComponent(
    `<svg xmlns="http://www.w3.org/2000/svg" viewBox="8 8 22 22"><path fill="#fff" fill-rule="evenodd" d="${sign}"/></svg>`,
  )}`;

const START = image('M14 12.6c0-1.9 2-3 3.6-2.1l10 6.3c1.5 1 1.5 3.3 0 4.3l-10 6.3c-1.6 1-3.6-.2-3.6-2.1z');
const KEY = image(
  'M13 9h12a4 4 0 0 1 4 4v12a4 4 0 0 1-4 4h-12a4 4 0 0 1-4-4v-12a4 4 0 0 1 4-4zM19 12.5l-5.5 6h3.5v6h4v-6h3.5z',
);

/**
 * Arguments are numbered by position, so %1 in the message is args[0]. The hue names a theme
 * colour; an empty one leaves colour out of the definition.
 */
type Row = [type: string, hue: string, message: string, args?: BlockArgument[]];

const statements: Row[] = [
  ['repeat_forever', 'CONTROL_HUE', 'forever %1', [mouth]],
  ['repeat_n_times', 'CONTROL_HUE', 'repeat %1 times %2', [value('times', 'Number'), mouth]],
  ['repeat_forever_until', 'CONTROL_HUE', 'repeat until %1 %2', [value('condition', 'Boolean'), mouth]],
  ['wait', 'CONTROL_HUE', 'wait %1 secs', [value('time', 'Number')]],
  ['self_go_forward', 'ACTIONS_HUE', 'move %1 steps', [value('steps', 'Number')]],
  ['self_rotate', 'ACTIONS_HUE', 'turn %1 degrees', [value('degrees', 'Number')]],
  ['self_dialog', 'APPEARANCE_HUE', 'say %1 for %2 secs', [value('text', 'String'), value('time', 'Number')]],
  ['set_costume', 'APPEARANCE_HUE', 'switch costume to %1', [value('style_id')]],
  ['play_audio', 'SOUND_HUE', 'play sound %1', [value('sound_id')]],
  ['self_broadcast', 'EVENTS_HUE', 'broadcast %1', [value('message')]],
  ['variables_set', 'VARIABLES_HUE', 'set %1 to %2', [menu('VAR', 'score', 'height', 'level'), value('VALUE')]],
  [
    'change_variable',
    'VARIABLES_HUE',
    'change %1 by %2 %3',
    [menu('VAR', 'score', 'height', 'level'), menu('method', 'increasing', 'decreasing'), value('VALUE', 'Number')],
  ],
  ['set_pen_color', 'PEN_HUE', 'set pen color to %1', [{ type: 'field_colour', name: 'color', colour: '#CC66CC' }]],
  ['pen_up', 'PEN_HUE', 'pen up'],
];

/**
 * The last entry becomes the output type, the counterpart of an input's check: random gives
 * Number, which is what degrees of self_rotate asks for. The three rows without a hue are placed
 * as shadows by pick.
 */
const reporters: [...Row, output: string][] = [
  ['variables_get', 'VARIABLES_HUE', '%1', [menu('VAR', 'score', 'height', 'level')], 'Number'],
  [
    'math_arithmetic',
    'MATH_HUE',
    '%1 %2 %3',
    [value('A', 'Number'), menu('OP', '+', '−', '×', '÷'), value('B', 'Number')],
    'Number',
  ],
  ['random', 'LOGIC_HUE', 'pick random %1 to %2', [value('a', 'Number'), value('b', 'Number')], 'Number'],
  ['logic_compare', 'LOGIC_HUE', '%1 %2 %3', [value('A'), menu('OP', '=', '>', '<'), value('B')], 'Boolean'],
  [
    'logic_operation',
    'LOGIC_HUE',
    '%1 %2 %3',
    [value('A', 'Boolean'), menu('OP', 'and', 'or'), value('B', 'Boolean')],
    'Boolean',
  ],
  ['logic_negate', 'LOGIC_HUE', 'not %1', [value('BOOL', 'Boolean')], 'Boolean'],
  ['bump', 'SENSING_HUE', '%1 touching %2', [menu('sprite', 'myself'), menu('other', 'star', 'edge')], 'Boolean'],
  ['get_audios', '', '%1', [menu('sound_id', 'ding', 'drum')], 'String'],
  ['get_current_costume', '', '%1', [menu('style_id', 'fly 1', 'fly 2')], 'String'],
  ['broadcast_input', '', '%1', [menu('MESSAGE', 'next level', 'start')], 'String'],
];

/**
 * The last entry decides where the steps go: on_keydown holds them in its mouth and gets no next
 * connection, while start_on_click has them hanging below.
 */
const hats: [...Row, inside: boolean][] = [
  ['start_on_click', 'EVENTS_HUE', '%1 when game starts', [head(START)], false],
  [
    'on_keydown',
    'EVENTS_HUE',
    '%1 when %2 %3 %4',
    [head(KEY), menu('key', 'Space', 'A'), menu('type', 'pressed'), mouth],
    true,
  ],
];

const tips: Record<string, string> = {
  repeat_forever: 'Does the steps inside again and again, until the game stops.',
  wait: 'The next step begins after this time.',
  self_go_forward: 'Goes the way it looks.',
  self_dialog: 'Shows a speech bubble.',
  random: 'A whole number between the two, another one each time.',
  start_on_click: 'The steps below begin with the game.',
};

/**
 * Has to run before anything builds one of these types; main.ts calls it ahead of inject. The
 * extra last entry of reporters and hats is split off here and turned into connections. text_join
 * is written out by itself: its slots ADD0 and ADD1 are named only in block_xml.
 */
export function define_sample_blocks() {
  // The shape is spread last, so it would win over an equal key before it. A type without a tip
  // gets an empty tooltip.
  const define = ([type, hue, message0, args0 = []]: Row, shape: BlockDefinition) => ({
    type,
    message0,
    args0,
    inputsInline: true,
    ...(hue && { colour: Plyk.theme.block_color(hue).fill }),
    tooltip: tips[type] ?? '',
    ...shape,
  });
  const { fill: colour } = Plyk.theme.block_color('TEXTS_HUE');
  Plyk.define_blocks_with_json_array([
    { type: 'text_join', output: 'String', colour, mutator: 'text_join_mutator_velmora' },
    ...statements.map((row) => define(row, { previousStatement: true, nextStatement: true })),
    ...reporters.map(([type, hue, message, args, output]) => define([type, hue, message, args], { output })),
    ...hats.map(([type, hue, message, args, inside]) =>
      define([type, hue, message, args], inside ? {} : { nextStatement: true }),
    ),
  ]);
}

const number = (text: number) => `<shadow type="math_number"><field name="NUM">${text}</field></shadow>`;
/**
 * The words go in unescaped, so a less-than sign or an ampersand in them would break the XML.
 */
const text = (words: string) => `<shadow type="text"><field name="TEXT">${words}</field></shadow>`;
/**
 * No field is written, so the menu keeps the value that a new block starts with.
 */
const pick = (type: string) => `<shadow type="${type}"/>`;
const empty = '<empty type="logic_empty"><field name="BOOL"></field></empty>';
/**
 * The name has to equal the one in the block's definition, as 'times' does for repeat_n_times.
 * sample_scripts.ts searches for this exact opening text, so its form can't change on one side
 * alone.
 */
const input = (name: string, content: string) => `<value name="${name}">${content}</value>`;

/** What a new block of a type holds. */
export const block_xml: Record<string, string> = {
  start_on_click: '',
  on_keydown: '',
  repeat_forever: '',
  repeat_n_times: input('times', number(20)),
  repeat_forever_until: input('condition', empty),
  controls_if: input('IF0', empty),
  wait: input('time', number(1)),
  self_broadcast: input('message', pick('broadcast_input')),
  self_go_forward: input('steps', number(10)),
  self_rotate: input('degrees', number(30)),
  self_dialog: input('text', text('Hi!')) + input('time', number(2)),
  set_costume: input('style_id', pick('get_current_costume')),
  play_audio: input('sound_id', pick('get_audios')),
  set_pen_color: '',
  pen_up: '',
  variables_get: '',
  variables_set: input('VALUE', number(0)),
  change_variable: input('VALUE', number(1)),
  math_arithmetic: input('A', number(1)) + input('B', number(1)),
  random: input('a', number(-15)) + input('b', number(15)),
  logic_compare: input('A', number(1)) + input('B', number(1)),
  logic_operation: input('A', empty) + input('B', empty),
  logic_negate: input('BOOL', empty),
  bump: '',
  text_join: `<mutation items="2"/>${input('ADD0', text('ab'))}${input('ADD1', text('c'))}`,
};

const block_element = (type: string) => `<block type="${type}">${block_xml[type] ?? ''}</block>`;
/**
 * The icon is markup inside an attribute, so its less-than signs and quotes are written as
 * entities. The lower-case name doubles as callback key: 'Steps' gives steps, which main.ts
 * registers.
 */
const category = (name: string, colour: string, sign: string, types: string[]) => {
  const icon = `&lt;svg viewBox="0 0 20 20" fill="${colour}">&lt;path d="${sign}"/>&lt;/svg>`.replaceAll('"', '&quot;');
  const blocks = types.map(block_element).join('');
  const key = name.toLowerCase();
  return `<category name="${key}" custom="${key}" text="${name}" icon_html="${icon}">${blocks}</category>`;
};

/**
 * The order of entries in block_xml is the order of blocks within a toolbox category.
 */
const all_types = Object.keys(block_xml);
/**
 * text_join is named apart because it is defined outside the reporters table.
 */
const is_reporter = (type: string) => reporters.some((row) => row[0] === type) || type === 'text_join';

/**
 * One test and its negation split the types, so each lands in exactly one category: random under
 * Values, wait under Steps.
 */
export const toolbox_xml = `<xml id="toolbox">${
  category(
    'Steps',
    '#1C97D3',
    'M3 4h11a2.5 2.5 0 0 1 0 5h-11zM3 11h8a2.5 2.5 0 0 1 0 5h-8z',
    all_types.filter((type) => !is_reporter(type)),
  ) + category('Values', '#1B8C80', 'M7 6h6a4 4 0 0 1 0 8h-6a4 4 0 0 1 0-8z', all_types.filter(is_reporter))
}</xml>`;
