/** Menu values that converters of several categories read. */
import { look_up } from '../scratch_values.ts';

const NAMED_KEYS = {
  'up arrow': '38',
  'down arrow': '40',
  'right arrow': '39',
  'left arrow': '37',
  space: '32',
  enter: '13',
  any: 'any',
};

export const key_down = (key: string) => ({
  key_event_type: 'down',
  key: look_up(NAMED_KEYS, key) ?? key.toUpperCase().charCodeAt(0),
});
