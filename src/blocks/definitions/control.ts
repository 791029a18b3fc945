import { body, condition, EMPTY_CONDITION, menu, number, project_menu, row_end } from './building/arguments.ts';
import { blocks_of, cap, statement } from './building/block_table.ts';
import { actors_or_empty, choices } from './building/options.ts';

const scripts = choices(
  ['ALL_SCRIPTS', '0'],
  ['CURRENT_SCRIPT', '1'],
  ['OTHER_SCRIPTS_OF_THIS_SPRITE', '2'],
  ['SCRIPTS_OF_OTHER_SPRITES', '3'],
);
const actor = project_menu('sprite', 'actor', actors_or_empty);

export const control_blocks = {
  ...blocks_of('CONTROL_HUE', {
    repeat_forever: statement('REPEAT_FOREVER', row_end, body),
    repeat_n_times: statement('REPEAT_N_TIMES', number('times', 20, '1,,1'), row_end, body),
    repeat_forever_until: statement('REPEAT_FOREVER_UNTIL', condition('condition'), row_end, body),
    break: statement('BREAK'),
    wait: statement('WAIT_SECS', number('time', 1, '0')),
    wait_until: statement('WAIT_UNTIL', condition('condition')),
    clone: statement('CLONE_TO', actor, number('x', 300), number('y', 200)),

    // Of older projects; the toolbox offers them no more.
    tell: { ...statement('TELL', actor, row_end, body), extensions: ['disable_inside_warp_loop'] },
    sync_tell: { ...statement('SYNC_TELL', actor, row_end, body), extensions: ['disable_inside_warp_loop'] },
  }),
  ...blocks_of('EVENTS_HUE', {
    stop: statement('STOP', menu('scope', scripts)),
    terminate: cap('TERMINATE'),
    restart: cap('RESTART'),
  }),
};

/** The engine's own block, which the toolbox shows without and with an else. */
export const if_blocks = {
  controls_if_1: `<value name="IF0">${EMPTY_CONDITION}</value>`,
  controls_if: `<mutation else="1"/><value name="IF0">${EMPTY_CONDITION}</value>`,
};
