import { function_groups } from '#runtime/functions/function_groups.ts';
import { waiting_functions } from '#runtime/functions/waiting_functions.ts';
export function install_speech() {
  function_groups.add({
    speech: () => ({
      ...waiting_functions(['translate']),
      // Without its service a text stays as it is.
      translate_result: ({ text }) => text ?? '',
    }),
  });
}
