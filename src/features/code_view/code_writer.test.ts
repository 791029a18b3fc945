// @vitest-environment page
import { Script } from 'node:vm';
import { beforeAll, expect, test } from 'vitest';
import { get_block_xml_map } from '#blocks/definitions/block_xml.ts';
import { set_up_blocks, speak } from '#blocks/definitions/testing/small_project.ts';
import { statement } from '#blocks/generators/converter_table.ts';
import { block, text, workspace_of } from '#blocks/generators/testing/scripts.ts';
import { en_US } from '#locales/en_US.ts';
import { Plyk, ProcedureManager, register_procedure_blocks } from '#plyk';
import { create_code_writer } from './code_writer.ts';

const write = create_code_writer();

beforeAll(() => {
  set_up_blocks();
  speak(en_US, 'en');
  const ask = async () => undefined;
  register_procedure_blocks(Plyk, new ProcedureManager(() => []), ask, ask);
});

const pen_down = block('self_pen_down');
const score = block('variables_get', { fields: { VAR: 'score' } });
const list = block('lists_get', { fields: { VAR: 'score' } });
const sum = (OP: string, A: unknown, B: unknown) => block('math_arithmetic', { fields: { OP }, A, B });

// A script, its Python, and its JavaScript where that differs.
test.each<[string, string, string?]>([
  [
    block('on_keydown', { fields: { key: '65' }, DO: pen_down }),
    'def when_press_key(keycode):\n  if keycode == 65:\n      Velmora.start_drawing()\n',
    'Velmora.when_press_key(function() {\n  if (key.keycode == 65) {\n    Velmora.start_drawing()\n  }\n})\n',
  ],
  [
    block('start_on_click', { next: block('repeat_n_times', { DO: pen_down }) }),
    'def when_start():\n  for _count in range(20):\n      Velmora.start_drawing()\n',
    "Velmora.when_start(function() {\n  for (let _count = 0; _count < ''; _count++) {\n    Velmora.start_drawing()\n  }\n})\n",
  ],
  [
    block('on_running_group_activated', { next: pen_down }),
    'def when_switch_to_current_screen():\n  Velmora.start_drawing()\n',
    'Velmora.when_switch_to_current_screen(function() {\n  Velmora.start_drawing()\n})\n',
  ],
  [
    block('backdrop_on_change', { DO: block('self_pen_down', { next: pen_down }) }),
    "def when_scene_changed(scene_name):\n  if scene_name == 'scene 2':\n      Velmora.start_drawing()\n      Velmora.start_drawing()\n",
    "Velmora.when_scene_changed('scene 2', function() {\n  Velmora.start_drawing()\n  Velmora.start_drawing()\n})\n",
  ],
  [
    block('start_on_click', {
      next: block('tell', { DO: block('variables_set', { fields: { VAR: 'score' }, VALUE: 5 }), next: pen_down }),
    }),
    "def when_start():\n  def call_events_of(name_ = 'Anna'):\n        global score\n        score = 5\n  call_events_of()\n  Velmora.start_drawing()\n",
    "Velmora.when_start(function() {\n  Velmora.call_events_of('Anna', function() {\n    score = 5;\n  })\n  Velmora.start_drawing()\n})\n",
  ],
  [
    block('when', { DO: pen_down }),
    'def when():\n  while True:\n    if False:\n        Velmora.start_drawing()\n',
    "Velmora.when(function() {\n  while (true) {\n    if ('') {\n      Velmora.start_drawing()\n    }\n  }\n})\n",
  ],
  [
    block('self_listen', { DO: pen_down }),
    "def when_get_signal(signal):\n  if signal == 'Hi':\n      Velmora.start_drawing()\n",
    "Velmora.when_get_signal('', function() {\n  Velmora.start_drawing()\n})\n",
  ],
  [
    block('set_scene', { fields: { scene: '__next_scene' } }),
    'Velmora.set_scene_to_next()\n',
    "Velmora.set_scene_to('next')\n",
  ],
  [
    block('set_scene_transition', { fields: { transition: 'bounce', direction: 'up' } }),
    "Velmora.set_scene_transition('bounceUp')\n",
  ],
  [block('clone', { fields: { sprite: '?' }, next: pen_down }), 'Velmora.start_drawing()\n'],
  [
    block('self_glide_coordinate', { fields: { coordinary: 'y', increase: 'decrease' }, time: 2, value: 50 }),
    'Velmora.add_y_for_sec(2, -50)\n',
    'Velmora.add_y_for_sec(-50, 2)\n',
  ],
  [block('self_face_to', { fields: { sprite: "Ben's" } }), "Velmora.face_to('Ben\\'s')\n"],
  [block('set_costume', { index: block('get_current_costume') }), "Velmora.change_shape('flies')\n"],
  [block('play_audio_2', { audio: block('get_audios') }), "Velmora.play_audio('boom')\n"],
  [block('play_audio_2', { audio: block('get_audios', { fields: { sound_id: '?' } }) }), ''],
  [block('play_audio_2', { audio: score }), 'Velmora.play_audio(score)\n'],
  [
    block('wait_until', { condition: block('bump', { fields: { sprite1: '__self', sprite2: '__edge_left' } }) }),
    "Velmora.wait_until(Tavlon.is_touched('Self', 'edge_left'))\n",
  ],
  [
    block('wait', { time: block('get_3', { fields: { attribute: '11' } }) }),
    "Velmora.wait_for_sec(Tavlon.value_of_object('Self', 'displacement'))\n",
    "Velmora.wait_for_sec(Tavlon.value_of_object('Self', 'wave'))\n",
  ],
  [
    block('variables_set', { fields: { VAR: 'score' }, VALUE: sum('MULTIPLY', sum('ADD', score, 1), 2) }),
    'score = (score + 1) * 2\n',
    'score = (score + 1) * 2;\n',
  ],
  [sum('POWER', -2, 2), '(-2) ** 2\n', 'Math.pow(-2, 2);\n'],
  [block('math_single', { NUM: 9 }), 'import math\n\nmath.sqrt(9)\n', 'Math.sqrt(9);\n'],
  [
    block('change_variable', { fields: { valname: 'score', method: 'decrease' }, n: 0 }),
    'score = score - (0)\n',
    'score = score - (0);\n',
  ],
  [block('mirror', { fields: { sprite: '__self' } }), "Velmora.make_clone_of('Self')\n"],
  [block('lists_get_value', { VAR: list, INDEX: -2 }), 'score[-2]\n', 'score[score.length - 2];\n'],
  [block('lists_get_value', { fields: { TYPE: 'last' }, VAR: list }), 'score[-1]\n', 'score[score.length - 1];\n'],
  [block('text_select_changeable', { STRING: text('abc'), NUM0: 1 }), "'abc'[1 - 1:1]\n", "'abc'.slice(1 - 1, 1);\n"],
  [
    block('lists_replace', { VAR: list, INDEX: score, VALUE: 5 }),
    'score[score - 1] = 5\n',
    'score.splice(score - 1, 1, 5);\n',
  ],
  [block('lists_index_of', { VAR: list, VALUE: 5 }), 'score.index(5) + 1\n', 'score.indexOf(5) + 1;\n'],
  [
    block('logic_negate', { BOOL: block('text_contain', { TEXT1: text('cat'), TEXT2: text('a') }) }),
    "not ('a' in 'cat')\n",
    "!'cat'.includes('a');\n",
  ],
  [block('random', { a: 1, b: 6 }), 'import random\n\nrandom.randint(1, 6)\n', 'Math.floor(Math.random()*6 + 1);\n'],
  [block('set_scale', { scale: score }), 'Velmora.set_size(score)\n'],
  [block('repeat_forever'), 'while True :\n    pass\n', 'while(true) {\n}\n'],
  [block('lists_delete', { fields: { TYPE: 'all' }, VAR: list }), 'score.clear()\n', 'score.splice(0);\n'],
  [
    block('controls_if', {
      mutation: '<mutation elseif="1" else="1"/>',
      IF0: block('math_number_property', { NUMBER_TO_CHECK: 2 }),
      DO1: block('self_ask', { text: text("it's") }),
    }),
    `if Velmora.check_property(2, 'EVEN'):\n    pass\nelif False:\n    Velmora.print_ask("it's")\nelse:\n    pass\n`,
    "if (check_property(2, 'EVEN')) {\n} else if (false) {\n  Velmora.print_ask('it\\'s')\n} else {\n}\n",
  ],
  [
    block('procedures_2_defnoreturn', {
      mutation: '<mutation><arg name="new"/></mutation>',
      fields: { NAME: '2nd try' },
      PARAMS0: block('procedures_2_stable_parameter', { fields: { param_name: 'new' } }),
      STACK: block('procedures_2_return_value', {
        VALUE: block('procedures_2_parameter', { fields: { param_name: 'new' } }),
      }),
    }),
    'def _2nd_try(new_):\n    return new_\n',
    'function _2nd_try(new_) {\n  return new_;\n}\n',
  ],
])('script %# is written as text', (xml, python, javascript = python) => {
  const workspace = workspace_of(xml);
  expect(write(workspace, 'python')).toBe(python);
  expect(write(workspace, 'javascript')).toBe(javascript);
});

test('every block has a converter of its own in both languages', () => {
  for (const [type, xml] of get_block_xml_map()) {
    if (type.startsWith('incompatible')) continue;
    const workspace = workspace_of(xml);
    const own_words = workspace.get_top_blocks()[0]?.to_string() ?? '';
    for (const language of ['python', 'javascript'] as const) {
      const code = write(workspace, language);
      expect(code, type).toMatch(/^[^#/]/);
      expect(code, type).not.toMatch(/undefined|NaN|\bnull\b/);
      if (language === 'javascript' && type !== 'break') expect(() => new Script(code), type).not.toThrow();
      if (own_words.includes(' ') && !type.endsWith('_scene')) expect(code, type).not.toContain(`'${own_words}'`);
    }
  }
});

test('an unknown type stands there in its own words, until a feature brings a converter', () => {
  Plyk.define_blocks_with_json_array([
    {
      type: 'twice',
      message0: 'do %1 times %2',
      args0: [
        { type: 'input_value', name: 'N' },
        { type: 'input_statement', name: 'DO' },
      ],
      previousStatement: true,
    },
  ]);
  const workspace = workspace_of(block('twice', { N: 2, DO: pen_down }));
  expect(write(workspace, 'python')).toBe('# do 2 times\nVelmora.start_drawing()\n');
  expect(create_code_writer([{ twice: statement('twice') }])(workspace, 'python')).toBe('Velmora.twice()\n');
});
