import { block, get, type TestBlock, type TestPart, text } from '#vorn/testing';

/** Short words for the blocks of games. A script is a hat with the blocks below it. */
export const start = (...DO: TestBlock[]) => [block('start_on_click'), ...DO];
export const scene_begins = (...DO: TestBlock[]) => [block('on_running_group_activated'), ...DO];
export const clone_begins = (...DO: TestBlock[]) => [block('start_as_a_mirror', { DO })];
export const when = (condition: TestBlock, ...DO: TestBlock[]) => [block('when', { condition, DO })];
export const hear = (message: string, ...DO: TestBlock[]) => [block('self_listen', { message: text(message), DO })];

export const if_ = (IF0: TestBlock, ...DO0: TestBlock[]) => block('controls_if', { IF0, DO0 });
export const until = (condition: TestBlock, ...DO: TestBlock[]) => block('repeat_forever_until', { condition, DO });
export const touches = (sprite2: string, sprite1 = '__self') => block('bump', { sprite1, sprite2 });
export const both = (A: TestBlock, B: TestBlock) => block('logic_operation', { A, OP: 'AND', B });
export const not = (BOOL: TestBlock) => block('logic_negate', { BOOL });
export const is = (variable: string, OP: 'EQ' | 'GT' | 'GTE', B: number) =>
  block('logic_compare', { A: get(variable), OP, B });
export const is_clone = block('logic_compare', { A: block('get_current_clone_index'), OP: 'GT', B: 0 });
/** Of the sprite's own place. */
export const is_beyond = (coordinate: 'x' | 'y', B: number) =>
  block('logic_compare', {
    A: block('get_3', { sprite: '__self', attribute: coordinate === 'x' ? '0' : '1' }),
    OP: 'GT',
    B,
  });

export const add = (valname: string, n = 1) => block('change_variable', { valname, method: 'increase', n });

const change = (coordinary: string) => (value: TestPart) =>
  block('self_change_coordinate', { coordinary, increase: 'increase', value });
export const go = change('x');
export const rise = change('y');
export const go_to = (x: number, y = 0) => block('self_move_to', { x, y });
export const hide = block('self_disappear');
export const show = block('self_appear');
export const clone_of = (sprite: string) => block('mirror', { sprite });
export const end_clone = block('dispose_clone');

export const tell = (message: string) => block('self_broadcast', { message: text(message) });
export const tell_and_wait = (message: string) => block('self_broadcast_and_wait', { message: text(message) });
export const next_scene = block('switch_to_screen', { screen: block('get_current_scene', { scene: '__next_scene' }) });
export const scene_before = block('switch_to_screen', {
  screen: block('get_current_scene', { scene: '__previous_scene' }),
});

const stop = (scope: string) => block('stop', { scope });
export const [stop_this, stop_own_others, stop_other_sprites] = [stop('1'), stop('2'), stop('3')];
