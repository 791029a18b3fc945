import { call, delay } from 'typed-redux-saga';
import { app_store } from '#app/store/app_store.ts';

type Flow = () => Generator;

const FIRST_PAUSE = 10;
const LONGEST_PAUSE = 5000;

/**
 * Runs a flow for ever. One that fails at an action is back at once, for the next action. One that ends in the turn in
 * which it started would keep the page from everything else, so it waits, longer each time.
 */
function* keep_running(flow: Flow) {
  let pause = 0;
  while (true) {
    let is_first_turn = true;
    const turn = setTimeout(() => {
      is_first_turn = false;
    });
    try {
      yield* call(flow);
    } catch (error) {
      console.error(error);
    }
    clearTimeout(turn);
    pause = is_first_turn ? Math.min(pause * 2 || FIRST_PAUSE, LONGEST_PAUSE) : 0;
    if (pause) yield* delay(pause);
  }
}

/** Starts flows that never stop one another. */
export function run_flows(flows: Flow[]) {
  for (const flow of flows) app_store.run_flow(keep_running, flow);
}
