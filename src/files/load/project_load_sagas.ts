export function* project_load_sagas() {
  yield* [];
}
