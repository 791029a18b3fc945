/*
 * Checks how block definitions turn into live blocks: the order of message parts, default shadows,
 * the text form, mixins and mutations. Most tests pass a definition to make, which registers it
 * and loads a block of that type from XML, and then read the block back. Definitions, extensions
 * and messages live in registries that the tests share, so what one test writes stays for the
 * next, while workspaces are made anew.
 */
import { beforeAll, expect, test } from 'vitest';
import type { Block } from '../model/block.ts';
import { Workspace } from '../model/workspace.ts';
import { Plyk } from '../plyk.ts';
import { xml } from '../stored/xml.ts';
import { define_test_blocks } from '../utils/test_support.ts';
import type { BlockDefinition } from './definitions.ts';

beforeAll(define_test_blocks);

const make = (definition: BlockDefinition, workspace = new Workspace()) => {
  // The type comes after the spread and wins over one in the definition. Each call replaces the
  // earlier "tried", which works because definitions are looked up when a block is made.
  Plyk.define_blocks_with_json_array([{ ...definition, type: 'tried' }]);
  return xml.dom_to_block(xml.text_to_dom("<block type='tried'/>"), workspace);
};

/** The block's rows as a child reads them: texts, and names of sockets in brackets. */
const read_rows = (block: Block) =>
  block.inputList.flatMap(({ fieldRow, connection, name }) => [
    ...fieldRow.map((field) => field.get_text()),
    ...(connection ? [`[${name}]`] : []),
  ]);

const socket = (name: string) => ({ type: 'input_value', name });

test.each<[string, string, string[], string[]]>([
  ['places arguments in any order', 'put %2 into %1', ['A', 'B'], ['put ', '[B]', ' into ', '[A]']],
  ['shows a percent sign that places nothing', '%1 set to %2 %', ['A', 'B'], ['[A]', ' set to ', '[B]', ' %']],
  ['appends arguments it does not place', 'costume %1', ['A', 'B'], ['costume ', '[A]', '[B]']],
  ['takes texts from the messages of now', '%{BKY_TRIED} %1', ['A'], ['now ', '[A]']],
])('a message %s', (_what, message0, names, rows) => {
  // Set before make, since the message is filled in while the block is built: "%{BKY_TRIED} %1"
  // becomes "now %1".
  Plyk.Msg.TRIED = 'now';
  expect(read_rows(make({ message0, args0: names.map(socket) }))).toEqual(rows);
});

test('an input brings its own shadow when nothing else is given', () => {
  const block = make({
    message0: '%1 %2',
    args0: [
      { type: 'input_shadow', name: 'A', field_type: 'math', default_text: '5' },
      { ...socket('B'), default_shadow: "<shadow type='text'/>" },
    ],
  });
  // A gets its XML from the shadow maker for "math", B carries its own; both must end as real
  // child blocks.
  expect(['A', 'B'].map((name) => block.get_input_target_block(name))).toMatchObject([
    { type: 'math_number' },
    { type: 'text' },
  ]);
  expect(block.get_input_target_block('A')?.get_field_value('NUM')).toBe('5');
});

test.each<[string, [max?: number, empty?: string], string]>([
  ['%1 %2', [], '...'],
  ['%1 %2', [undefined, '?'], '? ?'],
  ['%1 %2 %3 %4', [], 'six'],
  ['put %1 on %2', [undefined, '_'], 'put _ on _'],
  ['walk', [10], 'walk...'],
  ['walk to the door', [10], 'walk to...'],
])('as a text, %s with %j is "%s"', (message0, how, text) => {
  const args = [
    { type: 'field_dropdown', name: 'menu', options: [['nothing', '']] },
    socket('value'),
    { type: 'field_image', src: '#star', alt: 'star' },
    { type: 'input_shadow', name: 'six', field_type: 'math', default_text: 'six' },
  ];
  // Counts the percent signs, so that a message gets just the arguments it names: "put %1 on %2"
  // splits into three parts and takes two, "walk" takes none.
  const block = make({ message0, args0: args.slice(0, message0.split('%').length - 1) });
  expect(block.to_string(...how)).toBe(text);
  block.set_collapsed(true);
  // Even with a limit of 10 the collapsed block keeps its text, whereas the rows above with that
  // limit end in dots.
  if (how.length === 0) expect(block.to_string(10)).toBe(text);
});

test('an input that comes back brings the shadow it had, also when a block covered it', () => {
  const workspace = new Workspace();
  const text = "<block type='text_join'><mutation items='2'/></block>";
  const block = xml.dom_to_block(xml.text_to_dom(text), workspace);
  const { connection } = block.get_input('ADD1') ?? {};
  // Read before the cover goes in, as targetBlock then gives the cover instead of the shadow.
  const id = connection?.targetBlock()?.id;
  const cover = workspace.new_block('math_arithmetic');
  connection?.connect(cover.output_connection ?? expect.fail('no plug'));
  block.removeMutation?.();
  expect(cover.parent_block).toBeNull();
  block.addMutation?.();
  // The same id shows that the earlier shadow came back and not a new one of the same type.
  expect(block.get_input_target_block('ADD1')).toMatchObject({ id, type: 'text' });
});

test('another shadow takes the place of the one that shows, and none takes it away', () => {
  const workspace = new Workspace();
  const block = make(
    { message0: '%1', args0: [{ ...socket('A'), default_shadow: "<shadow type='text'/>" }] },
    workspace,
  );
  const { connection } = block.get_input('A') ?? expect.fail('no input');
  connection?.set_shadow_dom(xml.text_to_dom("<shadow type='math_number'><field name='NUM'>3</field></shadow>"));
  connection?.respawn_shadow();
  // Lists the whole workspace, so a text shadow left behind would show up as a third block.
  expect(workspace.get_all_blocks().map(({ type }) => type)).toEqual(['tried', 'math_number']);
  connection?.set_shadow_dom(null);
  connection?.respawn_shadow();
  expect(workspace.get_all_blocks()).toEqual([block]);
});

test('every mixin of a block hears of events, and what it changes is part of the same step', () => {
  const heard: string[] = [];
  for (const name of ['one', 'two']) {
    Plyk.extensions.register_mixin(name, {
      onchange(this: Block) {
        heard.push(name);
        this.set_comment_text(`after ${this.get_location()[0]}`);
      },
    });
  }
  const workspace = new Workspace();
  const block = make({ message0: 'x', extensions: ['one', 'two'] }, workspace);
  // Making the block may already have called the handlers; only calls from the move on should
  // count.
  heard.length = 0;
  const steps = workspace.get_undo_stack().length;
  block.move_to(7, 7);
  // add_members chains onchange with the earlier one first, hence the order. Nothing is awaited,
  // so the calls must happen within move_to.
  expect(heard.slice(0, 2)).toEqual(['one', 'two']);
  expect(block.get_comment_text()).toBe('after 7');
  // The move and the comments written by both handlers must make one step, which a single undo
  // takes back.
  expect(workspace.get_undo_stack()).toHaveLength(steps + 1);
  workspace.undo();
  expect(block.get_comment_text()).toBe('after 0');
});

test('blocks that take time are off while they are inside a warp', () => {
  Plyk.define_blocks_with_json_array([
    { type: 'warp', message0: '%1', args0: [{ type: 'input_statement', name: 'DO' }], nextStatement: true },
  ]);
  const workspace = new Workspace();
  const block = make({ message0: 'x', previousStatement: true, extensions: ['disable_inside_warp_loop'] }, workspace);
  const inside = workspace.new_block('warp').get_input('DO')?.connection;
  inside?.connect(block.previous_connection ?? expect.fail('no plug'));
  expect(block.disabled).toBe(true);
  block.unplug();
  expect(block.disabled).toBe(false);
});

// Code generators tell the branches by the number of inputs: three for each, and three for the else.
test.each([
  ['', 1, false],
  ["<mutation else='1'/>", 1, true],
  ["<mutation elseif='2'/>", 3, false],
  ["<mutation elseif='1' else='1'/>", 2, true],
])('an if block with %s has %i conditions', (mutation, conditions, has_else) => {
  const element = xml.text_to_dom(`<block type='controls_if'>${mutation}</block>`);
  const { inputList } = xml.dom_to_block(element, new Workspace());
  // With elseif='1' and else='1' there are two conditions and nine inputs: six for the conditions,
  // three for the else. Without an else, one or two inputs remain.
  expect(inputList.length - 3 * conditions).toSatisfy((rest: number) =>
    has_else ? rest === 3 : rest === 1 || rest === 2,
  );
  expect(inputList.filter(({ name }) => name.startsWith('IF'))).toHaveLength(conditions);
});
