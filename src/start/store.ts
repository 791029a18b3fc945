import type { StateFromReducersMapObject } from 'redux';
import { app_store } from '#app/store/app_store.ts';
import { root_reducer_map } from './root_reducer_map.ts';

declare module '#app/store/app_store.ts' {
  interface RootState extends StateFromReducersMapObject<ReturnType<typeof root_reducer_map>> {}
}

app_store.install(root_reducer_map());
