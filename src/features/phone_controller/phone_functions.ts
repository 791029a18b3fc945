import { app_store } from '#app/store/app_store.ts';
import type { EMobile, READINGS } from '#phone_protocol';
import type { FunctionParts, FunctionTable } from '#runtime/functions/function_parts.ts';
import { register_phone_hats } from './phone_hats.ts';

type PhoneArguments = { mobile: EMobile; coordinate: string };

type Client = typeof import('./controller_client.ts');

let client: Client | undefined;

/** Without a promise once the client is loaded, since each promise costs the script a frame. */
function with_client<Result>(use: (client: Client) => Result) {
  if (client) return use(client);
  return import('./controller_client.ts').then((loaded) => {
    client = loaded;
    return use(loaded);
  });
}

const is_connected = (phone: EMobile) =>
  Object.hasOwn(app_store.get_state().common_state.server_data.mobile_list, phone);

/** A game for two goes on at full speed while one phone is missing. */
const reporter =
  (reading: keyof typeof READINGS) =>
  ({ mobile, coordinate }: PhoneArguments) =>
    is_connected(mobile) ? with_client(({ read_coordinate }) => read_coordinate(reading, mobile, coordinate)) : 0;

export function create_mobile_domain_functions({ vorn }: FunctionParts): FunctionTable {
  register_phone_hats(vorn);
  return {
    get_mobile_slope_value: reporter('slope_value'),
    get_mobile_rocker_value: reporter('rocker'),
    mobile_vibrate({ mobile }: PhoneArguments) {
      if (is_connected(mobile)) void with_client(({ vibrate_phone }) => vibrate_phone(mobile));
    },
  };
}
