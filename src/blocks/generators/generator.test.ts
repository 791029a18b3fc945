// @vitest-environment page
import { beforeAll, expect, test } from 'vitest';
import { set_up_blocks, speak } from '#blocks/definitions/testing/small_project.ts';
import { en_US } from '#locales/en_US.ts';
import { type Block, Workspace } from '#plyk';
import { create_generator_pair } from './generator_pair.ts';
import { JavaScriptGenerator } from './javascript_generator.ts';
import { load_basic_block_js_generators, load_js_generators_data, load_js_generators_tell } from './plain_set.ts';
import { block, text, workspace_of } from './testing/scripts.ts';

const { js_generator, py_generator } = create_generator_pair();

beforeAll(() => {
  set_up_blocks();
  speak(en_US, 'en');
});

test('a type without a converter fails the whole text', () => {
  expect(() => py_generator.workspace_to_code(workspace_of(block('wait', { time: 1 })))).toThrow(
    'Language Python does not know how to generate code for block type math_number.',
  );
});

test('disabled blocks are left out, comments stand above their statement, a lone value is a line', () => {
  const ask = block('self_ask', { text: text('a'), next: block('self_pen_up', { next: block('self_appear') }) });
  const workspace = workspace_of(ask, text('alone'));
  const [asking, words, pen] = workspace.get_top_blocks(true)[0]?.get_descendants() ?? [];
  asking?.set_comment_text('two\nlines');
  words?.set_comment_text('of the value');
  pen?.set_disabled(true);
  expect(py_generator.workspace_to_code(workspace)).toBe(
    "# two\n# lines\n# of the value\nVelmora.print_ask('a')\nVelmora.show()\n\n'alone'\n",
  );
});

test('the comment of a start block stands above its function', () => {
  const workspace = workspace_of(block('start_on_click', { next: block('self_appear') }));
  workspace.get_top_blocks()[0]?.set_comment_text('begin');
  expect(py_generator.workspace_to_code(workspace)).toBe('# begin\ndef when_start():\n  Velmora.show()\n');
});

test('a very long script does not overflow the stack', () => {
  const workspace = new Workspace();
  let last: Block | undefined;
  workspace.change(() => {
    for (let count = 0; count < 20_000; count += 1) {
      const next = workspace.new_block('self_appear');
      if (next.previous_connection) last?.next_connection?.link(next.previous_connection);
      last = next;
    }
  });
  expect(js_generator.workspace_to_code(workspace)).toBe('Velmora.show()\n'.repeat(20_000));
});

test.each([
  ["it's", `"it's"`],
  [`"it's"`, String.raw`'"it\'s"'`],
  ['50%\\', String.raw`'50%\\'`],
])('Python quotes %s as %s', (typed, literal) => {
  expect(py_generator.quote(typed)).toBe(literal);
});

test.each([
  [block('start_on_click'), 'when_start(function() {\n});\n'],
  [
    block('on_running_group_activated', { next: block('wait', { time: 1, next: block('terminate') }) }),
    'when_switch_to_current_screen(function() {\n  wait_for_sec(1);\n  terminate();\n});\n',
  ],
  [block('repeat_n_times'), 'for (let i = 0; i < ; i++) {\n}\n'],
  [
    block('controls_if', { mutation: '<mutation elseif="1" else="1"/>', ELSE: block('break') }),
    'if (false) {\n} else if (false) {\n} else {\n  break;\n}\n',
  ],
  [block('tell', { fields: { sprite: 'b' } }), "call_events_of('Ben', function() {\n});\n"],
  [block('show_hide_variable', { fields: { FUNC: 'hide', VAR: 'score' } }), 'hide_variable(score);\n'],
])('the plain set writes %s', (xml, code) => {
  const generator = new JavaScriptGenerator();
  load_basic_block_js_generators(generator);
  load_js_generators_tell(generator, () => [['Ben', 'b']]);
  load_js_generators_data(generator);
  expect(generator.workspace_to_code(workspace_of(xml))).toBe(code);
});
