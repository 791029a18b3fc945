import { body, head_icon_field, menu, number, row_end } from './building/arguments.ts';
import { blocks_of, hat_around, reporter, statement } from './building/block_table.ts';
import { choices } from './building/options.ts';

const head = head_icon_field('BLOCK_TAB_ICON');
const direction = menu('type', choices(['UP', 'up'], ['DOWN', 'down'], ['LEFT', 'left'], ['RIGHT', 'right']));
const axis = menu('axis', () => [
  ['X', 'X'],
  ['Y', 'Y'],
]);

/** Swiping, tilting and shaking the device on which the project runs. */
export const device_motion_blocks = blocks_of('EVENTS_HUE', {
  on_swipe: hat_around('ON_SWIPE', head, direction, row_end, body),
  get_orientation: { ...reporter('Number', 'GET_ORIENTATION', axis), colour: '%{BKY_SENSING_HUE}' },

  // Of older projects; the toolbox offers them no more.
  on_shake: hat_around('ON_SHAKE', head, row_end, body),
  on_tilt: hat_around('ON_TILT', head, direction, row_end, body),
  shock_for_n_times: statement('SHOCK_FOR_N_TIMES', number('times', 1, '0')),
  shock_duration: statement('SHOCK_DURATION', number('duration', 1, '0')),
});
