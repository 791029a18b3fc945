export function* project_fetch_sagas() {
  yield* [];
}
