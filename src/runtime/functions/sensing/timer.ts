import type { FunctionParts, FunctionTable } from '../function_parts.ts';

/** The timer on the stage. */
export function timer_domain_functions({ stage, timer }: FunctionParts): FunctionTable {
  const monitor = () => stage.components.get_draggable_container().get_timer();
  const start = () => timer.start((time) => monitor().set_time(time));
  const actions: Record<string, () => void> = {
    start,
    stop() {
      timer.stop();
      monitor().set_time(timer.get_time().toFixed(2));
    },
    reset() {
      timer.reset();
      monitor().set_time('0.00');
      start();
    },
  };
  return {
    get_timer: () => timer.get_time(),
    set_timer_state: ({ actions: name }) => actions[String(name)]?.(),
    show_hide_timer: ({ state }) => monitor().set_visible(state === 'show'),
  };
}
