import { useSelector } from 'react-redux';
import {
  applyMiddleware,
  combineReducers,
  legacy_createStore,
  type ReducersMapObject,
  type UnknownAction,
} from 'redux';
import { run_reactions } from './on_action.ts';

/** The UI's view of the project and of the editor. `start/store.ts` declares its slices. */
// biome-ignore lint/suspicious/noEmptyInterface: augmented where the slices are installed
export interface RootState {}

const store = legacy_createStore((state = {} as RootState): RootState => state, applyMiddleware(run_reactions));

/** The one store. It imports no slice, so every layer may import it. */
export const app_store = {
  install: (slices: ReducersMapObject) => store.replaceReducer(combineReducers(slices) as never),
  get_store: () => store,
  get_state: (): RootState => store.getState(),
  subscribe: (listener: () => void) => store.subscribe(listener),
  dispatch: <A extends UnknownAction | { type: string }>(action: A) => store.dispatch(action),
};

export const useAppSelector = useSelector.withTypes<RootState>();
