import { app_store } from '#app/store/app_store.ts';
import type { EMobile, READINGS } from '#phone_protocol';
import type { FunctionParts, FunctionTable } from '#runtime/functions/function_parts.ts';
import { register_phone_hats } from './phone_hats.ts';

type PhoneArguments = { mobile: EMobile; coordinate: string };

const client = () => import('./controller_client.ts');

const is_connected = (phone: EMobile) =>
  Object.hasOwn(app_store.get_state().common_state.server_data.mobile_list, phone);

/** A game for two goes on at full speed while one phone is missing. */
const reporter =
  (reading: keyof typeof READINGS) =>
  ({ mobile, coordinate }: PhoneArguments) =>
    is_connected(mobile) ? client().then(({ request_reading }) => request_reading(reading, mobile, coordinate)) : 0;

export function create_mobile_domain_functions({ vorn }: FunctionParts): FunctionTable {
  register_phone_hats(vorn);
  return {
    get_mobile_slope_value: reporter('slope_value'),
    get_mobile_rocker_value: reporter('rocker'),
    mobile_vibrate({ mobile }: PhoneArguments) {
      if (is_connected(mobile)) void client().then(({ vibrate_phone }) => vibrate_phone(mobile));
    },
  };
}
