import { detector_tools } from '#app/device/device_detect.ts';
import { clamp, round2 } from '#app/utils/numbers.ts';
import { number_of } from '#vorn';
import { get_orientation_info } from '../control/orientation.ts';
import type { FunctionTable } from './function_parts.ts';
import { function_message } from './messages.ts';

const devices: Record<string, () => boolean> = {
  mobile: detector_tools.is_phone,
  computer: detector_tools.is_pc,
  tablet: detector_tools.is_tablet,
};

const times: Record<string, (now: Date) => number | string> = {
  year: (now) => now.getFullYear(),
  month: (now) => now.getMonth() + 1,
  date: (now) => now.getDate(),
  week: (now) => function_message(`day_names_${now.getDay()}`),
  week_num: (now) => now.getDay() || 7,
  hour: (now) => now.getHours(),
  minute: (now) => now.getMinutes(),
  second: (now) => now.getSeconds(),
};

/** Milliseconds of one push, and of the pause after it. */
const PUSH = 100;
/** Devices take no longer patterns. */
const MOST_PUSHES = 50;

function vibrate(pattern: number | number[]) {
  if (navigator.vibrate) navigator.vibrate(pattern);
  else console.log('设备不支持震动');
}

/** The computer, tablet or phone on which the program runs, and its clock. */
export const device_domain_functions = (): FunctionTable => ({
  get_running_device: () => detector_tools.get_device(),
  check_running_device: ({ device }) => devices[String(device)]?.() ?? false,
  get_time: ({ op }) => times[String(op)]?.(new Date()),
  shock_for_n_times({ times: count }) {
    vibrate(
      Array(clamp(Math.floor(number_of(count)) || 0, 0, MOST_PUSHES))
        .fill([PUSH, PUSH])
        .flat(),
    );
  },
  shock_duration: ({ duration }) => vibrate(number_of(duration) * 1000),
  get_orientation({ axis }) {
    const { gamma, beta } = get_orientation_info();
    const angle = axis === 'X' ? gamma : axis === 'Y' ? beta : 0;
    return round2(angle || 0);
  },
  incompatible_block() {
    throw new Error('This block does not work here.');
  },
  incompatible_output_block() {
    throw new Error('This block does not work here.');
  },
});
