import { clamp } from '#app/utils/numbers.ts';
import { I, Plyk, UIEvent } from '#plyk';
import { max_scale, min_scale } from './scales.ts';

let hook: ((scale: number) => void) | undefined;

/** Is told the new scale at every zoom. */
export function set_scale_change_hook(given: typeof hook) {
  hook = given;
}

/** Each new workspace needs it. */
export function follow_scale() {
  Plyk.mainWorkspace?.add_event_listener(I.BlockEventType.UI, (event) => {
    if (event instanceof UIEvent && event.type === I.UIEventType.SCALE) {
      hook?.(clamp(Number(event.get_new_value()), min_scale, max_scale));
    }
  });
}
