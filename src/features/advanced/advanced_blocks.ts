import { body, menu, row_end } from '#blocks/definitions/building/arguments.ts';
import { blocks_of, reporter, statement } from '#blocks/definitions/building/block_table.ts';
import { choices } from '#blocks/definitions/building/options.ts';

export const advanced_blocks = blocks_of('ADVANCED_HUE', {
  warp: statement('WARP', row_end, body),
  get_running_device: reporter('String', 'GET_RUNNING_DEVICE'),
  check_running_device: reporter(
    'Boolean',
    'CHECK_RUNNING_DEVICE',
    menu('device', choices(['MOBILE', 'mobile'], ['COMPUTER', 'computer'], ['TABLET', 'tablet'])),
  ),
});
