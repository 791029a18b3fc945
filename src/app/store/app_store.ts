import { applyMiddleware, combineReducers, legacy_createStore, type UnknownAction } from 'redux';
import create_saga_runner from 'redux-saga';
import { root_reducer_map } from './root_reducer_map.ts';

const flow_runner = create_saga_runner();
const store = legacy_createStore(combineReducers(root_reducer_map()), applyMiddleware(flow_runner));

/** The UI's view of the project and of the editor itself. */
export type RootState = ReturnType<typeof store.getState>;

/** The one store. Slices and flows never import it; everything else may. */
export const app_store = {
  get_store: () => store,
  get_state: (): RootState => store.getState(),
  subscribe: (listener: () => void) => store.subscribe(listener),
  dispatch: <A extends UnknownAction | { type: string }>(action: A) => store.dispatch(action),
  run_flow: flow_runner.run,
};
