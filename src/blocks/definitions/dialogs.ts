import type { Block } from '#plyk';
import { ANYTHING, menu, number, project_menu, text_shadow, words } from './building/arguments.ts';
import { blocks_of, reporter, statement } from './building/block_table.ts';
import { buttons, growing, type InputPart, socket } from './building/changing_inputs.ts';
import { choices, self_and_actors } from './building/options.ts';

const say_or_think = menu('type', choices(['TALK', 'say'], ['THINK', 'think']));
const languages = menu(
  'language',
  choices(
    ['ENGLISH', 'english'],
    ['CHINESE', 'chinese'],
    ['CLASSICAL_CHINESE', 'classical_chinese'],
    ['FRENCH', 'french'],
    ['SPANISH', 'spanish'],
    ['JAPANESE', 'japanese'],
  ),
);

const ask_and_choose_inputs = ({ itemCount_ = 0 }: Block): InputPart[] => [
  ...Array.from({ length: itemCount_ }, (_, index) => socket(`CHOICE${index}`, undefined, text_shadow(`${index + 1}`))),
  buttons({ minus: itemCount_ > 1, plus: itemCount_ < 4 }),
];

export const dialog_blocks = blocks_of('APPEARANCE_HUE', {
  create_stage_dialog: statement(
    'CREATE_STAGE_DIALOG',
    project_menu('actor', 'actor', self_and_actors),
    words('text', 'Hi', ANYTHING),
  ),
  self_dialog_wait: statement('SELF_DIALOG_WAIT', say_or_think, words('text', 'Hi')),
  self_dialog: statement('SELF_DIALOG', say_or_think, words('text', 'Hi'), number('time', 2, '0')),
  self_ask: statement('SELF_ASK', words('text', '%{BKY_YOUR_NAME}')),
  get_answer: reporter(['Number', 'String'], 'GET_ANSWER'),
  ask_and_choose: {
    ...statement('ASK_AND_CHOOSE', words('question', '1+1=?')),
    layout: ask_and_choose_inputs,
    members: growing({ least: 1, start: 2, most: 4 }),
  },
  get_choice_or_index: reporter(
    ['Number', 'String'],
    'GET_CHOICE_OR_INDEX',
    menu('type', choices(['CHOICE_CONTENT', 'select_content'], ['CHOICE_INDEX', 'select_index'])),
  ),
  translate: statement('TRANSLATE', words('text', '%{BKY_HELLO}'), languages),
  translate_result: reporter('String', 'TRANSLATE_RESULT', words('text', '%{BKY_HELLO}'), languages),

  // Of older projects; the toolbox offers them no more.
  get_choice: reporter(['Number', 'String'], 'GET_CHOICE'),
  get_choice_index: reporter('Number', 'GET_CHOICE_INDEX'),
  show_stage_dialog: statement('SHOW_STAGE_DIALOG', words('text', 'Hi', ANYTHING)),
});
