// @vitest-environment page

import { beforeAll, expect, test, vi } from 'vitest';
import { set_up_blocks } from '#blocks/definitions/testing/small_project.ts';
import { Plyk, Workspace } from '#plyk';
import { convert_variables } from '../convert_variables.ts';
import type { Sb3Target } from '../sb3_project.ts';
import { block_map, menu, op, own_block } from '../testing/sb3_blocks.ts';
import { convert_scratch_blocks, scratch_block_converters } from './convert_scratch_blocks.ts';

const stage: Sb3Target = {
  isStage: true,
  name: 'Stage',
  costumes: [],
  sounds: [],
  blocks: {},
  variables: { score: ['score', 0] },
  lists: { bag: ['bag', []] },
};

const on_full = vi.fn();

function convert(blocks: Sb3Target['blocks'], procedure_names = new Map<string, string>(), room = { blocks: 60_000 }) {
  const xml = convert_scratch_blocks(blocks, {
    actor_ids: new Map([['Dog', 'dog id']]),
    procedure_names,
    toolbox: {},
    room,
    on_full,
    variables: convert_variables(stage, 'scene', new Map()),
    style_ids: new Map(),
    sound_ids: new Map(),
  });
  return Plyk.xml.text_to_dom(`<xml>${xml}</xml>`);
}

/** Types and field values in the order of the XML; a shadow shows only where nothing covers it. */
function outline(element: Element): string {
  if (element.tagName === 'field') return element.textContent ?? '';
  const children = [...element.children];
  const shown = element.tagName === 'value' ? children.slice(-1) : children;
  const inside = shown.map(outline).filter(Boolean).join(' ');
  return element.tagName === 'block' ? `${element.getAttribute('type')}(${inside})` : inside;
}

const flag = op('event_whenflagclicked');
const show = op('looks_show');
const answer = op('sensing_answer');

beforeAll(set_up_blocks);

test.each([
  ['a text in a number input', [op('control_wait', { DURATION: 'abc' })], 'wait(text(abc))'],
  ['leading zeros', [op('operator_equals', { OPERAND1: '007', OPERAND2: 7 })], 'logic_compare(text(007) EQ 7)'],
  ['a key', [op('event_whenkeypressed', {}, { KEY_OPTION: 'a' }), show], 'on_keydown(down 65 self_appear())'],
  ['a sprite in a menu', [op('motion_goto', { TO: menu('Dog') })], 'self_move_specify(dog id)'],
  ['a reporter over a menu', [op('motion_goto', { TO: answer })], 'self_move_specify() get_answer()'],
  [
    'a sprite that has been deleted',
    [op('control_create_clone_of', { CLONE_OPTION: menu('Cat') }), show],
    'controls_if(mirror(Cat) self_appear())',
  ],
  [
    'a property of a sprite that has been deleted',
    [op('looks_setsizeto', { SIZE: op('sensing_of', { OBJECT: menu('Cat') }, { PROPERTY: 'size' }) })],
    'set_scale(get_2(Cat 5))',
  ],
  ['middle C', [op('music_playNoteForBeats', { NOTE: 60, BEATS: 1 })], 'midi_play_num_note(39 1)'],
  [
    'an item put last in a list',
    [op('data_insertatlist', { INDEX: 'last', ITEM: 7 }, { LIST: 'bag' })],
    expect.stringMatching(/^lists_append\(.* 7\)$/),
  ],
  [
    'a random item of a list',
    [op('data_itemoflist', { INDEX: 'random' }, { LIST: 'bag' })],
    expect.stringMatching(/^lists_get_value\(.* first random\(1 lists_length\(.*\)\)\)$/),
  ],
  [
    'colours, which Scratch counts in other steps',
    [
      op('pen_setPenColorParamTo', { COLOR_PARAM: menu('color'), VALUE: 66 }),
      op('pen_setPenColorParamTo', { COLOR_PARAM: menu('brightness'), VALUE: 66 }),
      op('looks_changeeffectby', { CHANGE: 25 }, { EFFECT: 'COLOR' }),
    ],
    'self_set_pen_color_property(hue math_arithmetic(66 MULTIPLY 3.6) self_set_pen_color_property(brightness math_arithmetic(66 MULTIPLY 0.5)) self_change_effect_2(0 math_arithmetic(25 MULTIPLY 1.8)))',
  ],
  [
    'a pen that nobody gives a colour, which begins as blue in Scratch, also in clones',
    [op('control_start_as_clone'), op('pen_penDown')],
    'start_on_click(self_set_pen_color(#0000ff)) start_as_a_mirror(self_set_pen_color(#0000ff)) start_as_a_mirror(self_pen_down())',
  ],
  [
    'effects, which Scratch counts in other steps or from another start',
    [
      op('looks_seteffectto', { VALUE: 0 }, { EFFECT: 'BRIGHTNESS' }),
      op('looks_changeeffectby', { CHANGE: 25 }, { EFFECT: 'BRIGHTNESS' }),
      op('looks_seteffectto', { VALUE: 90 }, { EFFECT: 'WHIRL' }),
    ],
    'self_set_effect_2(2 math_arithmetic(0 ADD 100) self_change_effect_2(2 25) self_set_effect_2(5 math_arithmetic(90 MULTIPLY 0.1)))',
  ],
  [
    'a text that Scratch reads as a number',
    [op('operator_add', { NUM1: op('operator_letter_of', { STRING: '47', LETTER: 1 }), NUM2: 1 })],
    'math_arithmetic(convert_type(text_select_changeable(47 1) number) ADD 1)',
  ],
  [
    'a random decimal',
    [op('control_wait', { DURATION: op('operator_random', { FROM: 0.5, TO: 2 }) })],
    'wait(math_arithmetic(random(math_arithmetic(0.5 MULTIPLY 100) math_arithmetic(2 MULTIPLY 100)) DIVIDE 100))',
  ],
  ['markup', [op('looks_say', { MESSAGE: '</field>\u0001&' })], 'self_dialog_wait(say </field>&)'],
  [
    'an unknown statement',
    [flag, op('constructor', { A: answer, SUBSTACK: [show, show] }), show, op('other')],
    'start_on_click(incompatible_block() self_appear() incompatible_block()) get_answer() self_appear(self_appear())',
  ],
  [
    'an unknown reporter',
    [op('control_wait', { DURATION: op('other') }), show],
    'wait(incompatible_output_block() self_appear())',
  ],
  ['a call without a definition', [flag, own_block('lost', []).call()], 'start_on_click(incompatible_block())'],
])('a script with %s', (_, script, expected) => {
  expect(outline(convert(block_map(script)))).toEqual(expected);
});

test('what a placeholder held lies below the scripts, each part in a place of its own', () => {
  const loop = op('control_forever', { SUBSTACK: Array.from({ length: 10 }, () => show) });
  const xml = convert(block_map([flag, op('other', { A: answer, B: answer }), loop]));
  const [script = 0, first = 0, second = 0] = [...xml.children].map((top) => Number(top.getAttribute('y')));
  const LINE = 36;
  expect(first - script).toBeGreaterThan(14 * LINE);
  expect(second - first).toBeGreaterThan(LINE);
});

test('scripts stand where the author has put them, with room for larger blocks', () => {
  const [script] = convert({ a: { opcode: 'looks_show', topLevel: true, x: 100, y: -40 } }).children;
  expect([script?.getAttribute('x'), script?.getAttribute('y')]).toEqual(['150', '-60']);
});

test('a script that runs in a circle ends', () => {
  expect(outline(convert({ a: { opcode: 'looks_show', topLevel: true, next: 'a' } }))).toBe('self_appear()');
});

test('own blocks of two sprites get names of their own', () => {
  const names = new Map<string, string>();
  const { define, call } = own_block('jump %s high %n', []);
  convert(block_map([define]), names);
  expect(outline(convert(block_map([call()], [define]), names))).toBe(
    'procedures_2_callnoreturn(jumphigh1) procedures_2_defnoreturn(jumphigh1)',
  );
});

test('every block that is written has the fields and inputs of its definition', () => {
  const fields = {
    VARIABLE: 'score',
    LIST: 'bag',
    EFFECT: 'ghost',
    OPERATOR: 'sin',
    CURRENTMENU: 'year',
    WHENGREATERTHANMENU: 'timer',
    PROPERTY: 'size',
  };
  const opcodes = Object.keys(scratch_block_converters).filter(
    (opcode) => !/^(videoSensing|sensing_username)/.test(opcode),
  );
  const scripts = convert(block_map(...opcodes.map((opcode) => [op(opcode, { OBJECT: menu('Dog') }, fields)])));
  const workspace = new Workspace();
  const faults: string[] = [];
  for (const element of scripts.querySelectorAll('block')) {
    const type = element.getAttribute('type');
    const children = [...element.children];
    const shape = children.filter(({ tagName }) => tagName === 'mutation' || tagName === 'field');
    const xml = `<block type="${type}">${shape.map((part) => Plyk.xml.dom_to_text(part)).join('')}</block>`;
    const defined = Plyk.xml.dom_to_block(Plyk.xml.text_to_dom(xml), workspace);
    const written = children.flatMap((child) => child.getAttribute('name') ?? []);
    for (const name of written)
      if (!defined.get_field(name) && !defined.get_input(name)) faults.push(`${type} has no ${name}`);
    for (const { name, connection } of defined.inputList) {
      if (connection && !written.includes(name)) faults.push(`${type} lacks ${name}`);
    }
  }
  expect(faults).toEqual([]);
});

test('a project with too many blocks arrives with those that it may have', () => {
  expect(outline(convert(block_map([flag, show, show, show]), undefined, { blocks: 3 }))).toBe(
    'start_on_click(self_appear() self_appear())',
  );
  expect(on_full).toHaveBeenCalledOnce();
});

test('each argument counts as a block: a small file could ask for millions', () => {
  const { define, call } = own_block('big', Array.from({ length: 400 }, String));
  const calls = Array.from({ length: 100 }, () => call());
  const scripts = convert(block_map([define], calls), undefined, { blocks: 5000 });
  expect(scripts.querySelectorAll('value').length).toBeLessThan(5000);
});
