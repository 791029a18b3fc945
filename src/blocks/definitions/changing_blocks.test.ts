// @vitest-environment page
import { beforeAll, beforeEach, describe, expect, test } from 'vitest';
import { video_blocks } from '#features/video/video_blocks.ts';
import { en_US } from '#locales/en_US.ts';
import { zh_CN } from '#locales/zh_CN.ts';
import { type Block, Plyk, Workspace } from '#plyk';
import { block_definitions } from './block_definitions.ts';
import { get_block_xml_map } from './block_xml.ts';
import { set_up_blocks, speak } from './testing/small_project.ts';

let workspace: Workspace;

block_definitions.add(video_blocks);
beforeAll(set_up_blocks);
beforeEach(() => {
  speak(en_US, 'en');
  workspace = new Workspace();
});

/** The block as it comes from the toolbox. */
const take = (type: string) =>
  Plyk.xml.dom_to_block(Plyk.xml.text_to_dom(get_block_xml_map().get(type) ?? ''), workspace);

const put = (xml: string) => Plyk.xml.dom_to_block(Plyk.xml.text_to_dom(xml), workspace);

/** What a file holds, opened again. */
function reopen({ id }: Block): Block {
  const opened = new Workspace();
  Plyk.json.json_to_workspace(structuredClone(Plyk.json.workspace_to_json(workspace)), opened);
  return opened.get_block_by_id(id) as Block;
}

const number_in = (block: Block, input: string) => block.get_input_target_block(input)?.get_field('NUM');
const inputs_of = (block: Block) => block.inputList.map(({ name }) => name);
const again = (block: Block) => workspace.get_block_by_id(block.id) as Block;

test('the number of an item goes with "last item", and undo brings it back', () => {
  const block = take('lists_get_value');
  number_in(block, 'INDEX')?.set_value(7);
  const shadow = block.get_input_target_block('INDEX')?.id;

  block.set_field_value('TYPE', 'last');
  expect(block.get_input('INDEX')).toBeNull();
  expect(reopen(block).get_input('INDEX')).toBeNull();

  workspace.undo();
  expect(number_in(again(block), 'INDEX')?.get_value()).toBe('7');
  expect(again(block).get_input_target_block('INDEX')?.id).toBe(shadow);
});

test('plus and minus of a part of a text, their undo and the file agree', () => {
  const block = take('text_select_changeable');
  const items = () => {
    const live = again(block);
    const saved = reopen(block);
    expect(inputs_of(saved)).toEqual(inputs_of(live));
    return [live.get_mutation_text(), number_in(live, 'NUM1')?.get_value()];
  };
  const [one, two] = [['<mutation items="1"/>', undefined], '<mutation items="2"/>'] as const;

  workspace.change(() => block.addMutation?.());
  expect(items()).toEqual([two, '2']);
  number_in(block, 'NUM1')?.set_value(9);
  workspace.change(() => block.removeMutation?.());
  expect(items()).toEqual(one);
  workspace.undo();
  expect(items()).toEqual([two, '9']);
  workspace.undo(true);
  expect(items()).toEqual(one);
});

describe('the order of the words', () => {
  test.each([
    ['lists_delete', 'DELETE TYPE INDEX ITEM VAR', 'DELETE VAR TYPE INDEX ITEM'],
    ['lists_replace', 'REPLACE REPLACE_ITEM TYPE INDEX ITEM VAR IS VALUE', 'REPLACE VAR TYPE INDEX ITEM IS VALUE'],
    ['math_trig', 'OP MATH_DEGREES NUM', 'OP NUM MATH_DEGREES'],
    [
      'set_scene_transition',
      'SET_SCENE_TRANSITION transition direction BLOCK_EVENTS_ICON',
      'SET_SCENE_TRANSITION direction transition BLOCK_EVENTS_ICON',
    ],
  ])('of %s differs in English', (type, english, others) => {
    expect(inputs_of(take(type)).join(' ')).toBe(english);
    speak(zh_CN, 'zh');
    expect(inputs_of(take(type)).join(' ')).toBe(others);
  });
});

test.each([
  ['math_trig', 'OP', 'ASIN', 'MATH_DEGREES'],
  ['set_scene_transition', 'transition', 'none', 'direction'],
  ['lists_delete', 'TYPE', 'all', 'INDEX'],
])('%s with %s %s has no %s, in the file neither', (type, field, value, input) => {
  const block = take(type);
  block.set_field_value(field, value);
  expect([inputs_of(block), inputs_of(reopen(block))]).not.toContainEqual(expect.arrayContaining([input]));
});

test('a fade takes time, which the file keeps', () => {
  const block = take('set_entity_show_hide');
  expect(block.get_input('time')).toBeNull();
  block.set_field_value('type', 'grad_show');
  number_in(block, 'time')?.set_value(3);
  const opened = reopen(block);
  expect(number_in(opened, 'time')?.get_value()).toBe('3');
  expect(opened.get_mutation_text()).toBe(
    `<mutation time="${block.get_input_target_block('time')?.id}" need_text="true"/>`,
  );
});

test('choices come and go between one and four', () => {
  const block = take('ask_and_choose');
  const choices = () => inputs_of(block).filter((name) => name.startsWith('CHOICE')).length;
  const buttons = () => block.get_input('MUTATE_BUTTON')?.fieldRow.length;
  const seen = [];
  for (const step of [
    'addMutation',
    'addMutation',
    'addMutation',
    'removeMutation',
    'removeMutation',
    'removeMutation',
  ]) {
    workspace.change(() => block[step as 'addMutation']?.());
    seen.push([choices(), buttons()]);
  }
  expect(seen).toEqual([
    [3, 2],
    [4, 1],
    [4, 1],
    [3, 2],
    [2, 2],
    [1, 1],
  ]);
});

test('a block of a file keeps more items than its buttons give, down to none, and grows no further', () => {
  const choices = (items: string) => {
    const block = put(`<block type="ask_and_choose"><mutation items="${items}"/></block>`);
    const count = () => inputs_of(block).filter((name) => name.startsWith('CHOICE')).length;
    const counts = [count()];
    workspace.change(() => block.addMutation?.());
    counts.push(count());
    workspace.change(() => block.removeMutation?.());
    return [...counts, count()];
  };
  expect([choices('6'), choices('0'), choices('')]).toEqual([
    [6, 6, 5],
    [0, 1, 1],
    [2, 3, 2],
  ]);
});

test.each([
  ['controls_if', 'elseif'],
  ['text_join', 'items'],
  ['ask_and_choose', 'items'],
])('a file cannot keep the page busy with a %s without end', (type, attribute) => {
  const block = put(`<block type="${type}"><mutation ${attribute}="1000000000"/></block>`);
  expect(block.inputList.length).toBeLessThan(1000);
});

test('many blocks may not ask for a thousand empty inputs each; what they hold stays', () => {
  const one = (id: number) =>
    `<block type="controls_if"><mutation elseif="900"/><value name="IF700"><block type="logic_boolean" id="held${id}"/></value>`;
  const stack = (id: number): string => (id < 0 ? '' : `${one(id)}<next>${stack(id - 1)}</next></block>`);
  const first = put(stack(9).replaceAll('<next></next>', ''));
  const inputs = first
    .get_descendants()
    .map((block) => block.inputList.length)
    .filter((count) => count > 9);
  expect(inputs).toHaveLength(10);
  expect(Math.min(...inputs)).toBeGreaterThan(2100);
  expect(Math.max(...inputs.slice(-3))).toBeLessThan(2200);
});

describe('a number beside a menu', () => {
  const cases = [
    ['self_set_effect_2', 'scope', '2', 'val', '10', ['0', '200']],
    ['self_set_effect_2', 'scope', '3', 'val', '10', ['0', 'null']],
    ['self_set_pen_color_property', 'scope', 'saturation', 'val', '50', ['0', '100']],
    ['set_volume_or_rate_2', 'audio_key', 'rate', 'audio_value', '100', ['5', '400']],
  ] as const;

  test.each(cases)('of %s starts again when %s becomes %s', (type, menu, choice, input, start, range) => {
    const block = take(type);
    const number = number_in(block, input);
    number?.set_value(42);
    block.set_collapsed(true);
    block.set_collapsed(false);
    block.set_comment_text('mine');
    expect([number?.get_value(), number_in(reopen(block), input)?.get_value()]).toEqual(['42', '42']);

    block.set_field_value(menu, choice);
    expect(number?.get_value()).toBe(start);
    expect(number?.get_constraints()).toMatchObject({ min: range[0], max: range[1] });

    workspace.undo();
    expect(number_in(again(block), input)?.get_value()).toBe('42');
  });

  test('follows a choice in the toolbox, too', () => {
    workspace = Object.assign(new Workspace(), { is_flyout: true });
    const block = take('set_volume_or_rate_2');
    block.set_field_value('audio_key', 'rate');
    expect(number_in(block, 'audio_value')?.get_constraints()).toMatchObject({ min: '5', max: '400' });
  });

  test('fits the choice when the value that covered it goes', () => {
    const block = take('self_set_effect_2');
    const cover = take('get_timer');
    const { connection } = block.get_input('val') ?? {};
    if (cover.output_connection) connection?.connect(cover.output_connection);
    const stored = structuredClone(workspace.data);
    block.set_field_value('scope', '2');
    expect(workspace.data.blocks[cover.id]).toEqual(stored.blocks[cover.id]);
    workspace.undo();
    expect(workspace.data).toEqual(stored);
    workspace.undo(true);

    again(cover).unplug();
    expect(number_in(again(block), 'val')?.get_value()).toBe('10');
    expect(number_in(again(block), 'val')?.get_constraints()).toMatchObject({ min: '0', max: '200' });
  });
});

test('another actor is not asked for a variable of the first', () => {
  const block = take('get_3');
  block.set_field_value('attribute', '5');
  block.set_field_value('sprite', 'Ben');
  expect(block.get_field_value('attribute')).toBe('5');
  block.set_field_value('attribute', '3f0c9a52-7d1e-4b58-9c40-1a2b3c4d5e6f');
  block.set_field_value('sprite', '__self');
  expect(block.get_field_value('attribute')).toBe('0');
});

test('a message keeps its name though the list of the scene has lost it', () => {
  const message = put('<block type="broadcast_input"><field name="MESSAGE">go</field></block>');
  expect(message.get_field('MESSAGE')?.get_text()).toBe('go');
});

test('a clone cannot clone itself when it starts', () => {
  const hat = take('start_as_a_mirror');
  const mirror = take('mirror');
  const inside = hat.get_input('DO')?.connection;
  if (mirror.previous_connection) inside?.connect(mirror.previous_connection);
  expect(mirror.disabled).toBe(true);
  mirror.set_field_value('sprite', 'Ben');
  expect(mirror.disabled).toBe(false);
  mirror.set_field_value('sprite', '__self');
  mirror.unplug();
  expect(mirror.disabled).toBe(false);
});

test('an unknown block of an import fits wherever it stood', () => {
  const script = put(
    '<block type="wait"><value name="time"><block type="incompatible_output_block"/></value>' +
      '<next><block type="incompatible_output_block"/></next></block>',
  );
  expect(script.get_input_target_block('time')?.type).toBe('incompatible_output_block');
  expect(script.get_next_block()?.type).toBe('incompatible_output_block');
});

describe('a new block', () => {
  test.each([
    ['get_audios', 'sound_id', 'boom'],
    ['get_whole_audios', 'sound_id', 'all'],
    ['get_current_scene', 'scene', 'scene 2'],
    ['get_current_costume', 'style_id', 'flies'],
    ['variables_set', 'VAR', 'lives'],
    ['broadcast_input', 'MESSAGE', 'Hi'],
    ['bump', 'sprite2', 'Ben'],
    ['play_video', 'video', '?'],
    ['clone', 'sprite', 'Anna'],
    ['mirror', 'sprite', '__self'],
  ])('%s starts with %s at %s', (type, field, value) => {
    expect(workspace.new_block(type).get_field_value(field)).toBe(value);
  });
});
