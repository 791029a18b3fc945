import { os_kind } from '#app/device/device_detect.ts';
import { clamp, round2 } from '#app/utils/numbers.ts';
import type { FunctionParts, FunctionTable } from '#runtime/functions/function_parts.ts';
import { show_function_notice } from '#runtime/functions/messages.ts';
import { on_run_end } from '#runtime/functions/run_end.ts';
import { number_of, text_of } from '#vorn';
import { CameraLayer } from './camera_layer.ts';
import { CameraMotionSensor } from './motion_sensor.ts';

const is_wechat_browser = () => /micromessenger/i.test(navigator.userAgent);
const tell_no_camera = () => show_function_notice('camera_device_error', 'notice');

export function camera_domain_functions({ vorn, stage }: FunctionParts): FunctionTable {
  const camera = new CameraLayer(stage);
  let sensor: CameraMotionSensor | undefined;
  on_run_end(vorn.get_event_bus(), () => {
    camera.turn_off();
    camera.set_alpha(1);
    sensor = undefined;
  });

  return {
    set_camera_status({ status }) {
      if (os_kind() === 'ios' || is_wechat_browser()) return tell_no_camera();
      return text_of(status) === 'true' ? camera.turn_on().catch(tell_no_camera) : camera.turn_off();
    },
    set_camera_opcity({ opcity }) {
      const percent = number_of(opcity);
      if (!Number.isNaN(percent)) camera.set_alpha(1 - clamp(percent, 0, 100) / 100);
    },
    get_camera_data({ target, action_type }, _interpreter_id, entity_id) {
      if (target === '?') return Number.NaN;
      sensor ??= new CameraMotionSensor(stage, camera);
      const { amount, direction } = sensor.get_motion(target === '__self' ? entity_id : text_of(target));
      return action_type === 'motion' ? Math.min(amount, 100) : round2(direction) || 0;
    },
  };
}
